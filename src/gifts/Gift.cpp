#include "Gift.h"

#include "GiftNumbers.h"

bool isLargeGiftSize(const QString &animationSize)
{
    return animationSize == "large" || animationSize == "both";
}

bool GiftCatalogItem::isLarge() const
{
    return isLargeGiftSize(animationSize);
}

QString GiftCatalogItem::priceText() const
{
    return formatGroupedNumber(price);
}

QString GiftCatalogItem::preview() const
{
    const QStringList inOrder =
        isLarge() ? QStringList{largeAnimation, smallAnimation} : QStringList{smallAnimation, largeAnimation};
    for (const QString &address : inOrder) {
        if (!address.isEmpty())
            return address;
    }
    return thumbnail;
}

GiftCatalogItem readGift(const JsonRecord &gift)
{
    return {.id = gift.integer("id"),
            .nameAr = gift.text("name_ar"),
            .nameEn = gift.text("name_en"),
            .price = gift.integer("price_credits"),
            .thumbnail = gift.text("thumb_url").trimmed(),
            .smallAnimation = gift.text("anim_small_url").trimmed(),
            .largeAnimation = gift.text("anim_large_url").trimmed(),
            .animationSize = gift.text("animation_size", "small")};
}
