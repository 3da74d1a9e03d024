/*
 * Holds the ready-made looks of a room's chat, and turns a look into JSON and back. One table ties
 * the JSON keys to the colour members, and both directions walk through it, so they can't drift
 * apart. The presets are built once, at their first use; their pictures are also the only ones
 * that a look from the service may name. What a received look leaves out keeps the default from
 * RoomTheme.
 */
#include "RoomTheme.h"

#include "base/Colors.h"
#include "base/Json.h"
#include "base/JsonRecord.h"

namespace {

// Pointers to members let one loop read or write all these colours. A new colour needs a row here
// as well as its member: without the row it would be neither read nor sent, and nothing would
// report that.
struct {
    const char *key;
    QColor RoomTheme::*color;
} const colors[] = {
    {"primary_color", &RoomTheme::primaryColor},
    {"app_bar_color", &RoomTheme::appBarColor},
    {"app_bar_text_color", &RoomTheme::appBarTextColor},
    {"app_bar_icon_color", &RoomTheme::appBarIconColor},
    {"input_bar_color", &RoomTheme::inputBarColor},
    {"participants_bar_color", &RoomTheme::participantsBarColor},
    {"participants_bar_text_color", &RoomTheme::participantsBarTextColor},
    {"private_chat_bar_color", &RoomTheme::privateChatBarColor},
    {"private_chat_bar_text_color", &RoomTheme::privateChatBarTextColor},
    {"ai_chat_color", &RoomTheme::aiChatColor},
    {"ai_chat_text_color", &RoomTheme::aiChatTextColor},
    {"welcome_message_color", &RoomTheme::welcomeMessageColor},
    {"join_message_color", &RoomTheme::joinMessageColor},
    {"alert_message_color", &RoomTheme::alertMessageColor},
    {"public_bubble_color", &RoomTheme::publicBubbleColor},
    {"public_bubble_text_color", &RoomTheme::publicBubbleTextColor},
    {"private_bubble_color", &RoomTheme::privateBubbleColor},
    {"private_bubble_text_color", &RoomTheme::privateBubbleTextColor},
    {"my_bubble_color", &RoomTheme::myBubbleColor},
    {"my_bubble_text_color", &RoomTheme::myBubbleTextColor},
};

// `primary` fills the bars and the user's own bubbles, `deep` is for the private chat's bar and
// the text of private bubbles, `pale` for those bubbles themselves. All else keeps its default,
// including white text on the bars, so `primary` and `deep` have to be dark enough for it.
RoomTheme light(const char *name, QColor primary, QColor deep, QColor pale)
{
    RoomTheme theme;
    theme.name = name;
    theme.primaryColor = theme.appBarColor = theme.participantsBarColor = theme.myBubbleColor = primary;
    theme.privateChatBarColor = theme.privateBubbleTextColor = deep;
    theme.privateBubbleColor = pale;
    return theme;
}

// `own` is the colour of the user's bubbles, `raised` that of the others' bubbles and of the input bar.
RoomTheme dark(const char *name, QColor primary, QColor bar, QColor raised, QColor privateBubble, QColor privateText,
               QColor own)
{
    RoomTheme theme;
    theme.name = name;
    theme.isDark = true;
    theme.primaryColor = primary;
    theme.appBarColor = theme.participantsBarColor = theme.privateChatBarColor = bar;
    theme.inputBarColor = theme.publicBubbleColor = raised;
    // The default, 0x212121, could hardly be read on a dark `raised`.
    theme.publicBubbleTextColor = 0xFFFFFF;
    theme.privateBubbleColor = privateBubble;
    theme.privateBubbleTextColor = privateText;
    theme.myBubbleColor = own;
    // Lighter than the defaults, which light() leaves as they are.
    theme.welcomeMessageColor = 0x69F0AE;
    theme.joinMessageColor = 0x90A4AE;
    theme.alertMessageColor = 0xFFAB40;
    return theme;
}

// The names are Arabic for everybody: a theme is sent to the others as a whole. Rooms are stored with a theme's place in
// this list, so a new one goes to its end.
QList<RoomTheme> makePresets()
{
    // Plain numbers become opaque colours, as QColor ignores the alpha of such a number.
    QList<RoomTheme> presets{
        light("كلاسيكي", 0x1976D2, 0x1565C0, 0xE3F2FD),
        light("سماوي", 0x0288D1, 0x01579B, 0xE1F5FE),
        light("زمردي", 0x2E7D32, 0x1B5E20, 0xE8F5E9),
        light("بنفسجي", 0x7B1FA2, 0x4A148C, 0xF3E5F5),
        light("وردي", 0xC2185B, 0x880E4F, 0xFCE4EC),
        light("ياقوتي", 0xC62828, 0x8E1B1B, 0xFFEBEE),
        light("فيروزي", 0x00796B, 0x004D40, 0xE0F2F1),
        dark("ليلي", 0x9FA8DA, 0x1A2036, 0x2C3452, 0x212842, 0xC5CAE9, 0x3F4C8C),
        light("غروب", 0xD84315, 0xA32C09, 0xFBE9E7),
        light("ذهبي", 0x946300, 0x6B4700, 0xFFF8E1),
        light("قهوة", 0x6D4C41, 0x4E342E, 0xEFEBE9),
        light("نيلي", 0x303F9F, 0x1A237E, 0xE8EAF6),
        light("رمادي", 0x455A64, 0x263238, 0xECEFF1),
        dark("فحمي", 0xB0BEC5, 0x212123, 0x3A3A3D, 0x2B2B2E, 0xCFD8DC, 0x546E7A),
        light("خزامى", 0x5E35B1, 0x311B92, 0xEDE7F6),
        light("زيتوني", 0x4B7A29, 0x33591A, 0xF1F8E9),
        dark("أعماق", 0x80DEEA, 0x0F2A33, 0x1E4350, 0x153540, 0xB2EBF2, 0x1F6F7F),
        light("صحراوي", 0x84652F, 0x5D4523, 0xFBF3E4),
    };
    // Numbers begin at 1, pictures at 0: the eighth theme gets the id 8 and "bgs7.png". So a theme
    // added at the end also needs a picture with the next number.
    for (int i = 0; i < presets.size(); ++i) {
        presets[i].id = i + 1;
        presets[i].backgroundImage = QString("bgs%1.png").arg(i);
    }
    return presets;
}

// The name comes from the service and becomes a file's name. So it must be one of the known pictures.
bool isBackgroundImage(const QString &name)
{
    // makePresets() must not come here, as it would enter the initialization of the same static
    // list a second time.
    const auto &presets = roomThemePresets();
    return std::any_of(presets.begin(), presets.end(),
                       [&](const RoomTheme &preset) { return preset.backgroundImage == name; });
}

} // namespace

// The list lives until the program ends and is never changed, so references into it stay valid.
const QList<RoomTheme> &roomThemePresets()
{
    static const QList<RoomTheme> presets = makePresets();
    return presets;
}

const RoomTheme &roomThemePreset(int number)
{
    const auto &presets = roomThemePresets();
    // With 18 presets, 18 gives presets[17], while 0 and 19 give the first.
    return number >= 1 && number <= presets.size() ? presets[number - 1] : presets.first();
}

const RoomTheme &darkModeRoomTheme()
{
    static const RoomTheme theme = [] {
        // The `::` is needed, since the new variable already hides the function of the same name
        // here.
        RoomTheme dark = ::dark("user_dark_mode", 0x64B5F6, 0x2D2D2D, 0x424242, 0x303030, 0x90CAF9, 0x616161);
        // No preset has this number, and roomThemePreset(0) gives the first preset, not this
        // theme.
        dark.id = 0;
        // Shared with preset 14, which is dark, too.
        dark.backgroundImage = "bgs13.png";
        return dark;
    }();
    return theme;
}

// Begins with the defaults and replaces what the JSON holds. When a value is refused, the
// exception leaves the caller without a half-read theme.
RoomTheme readRoomTheme(const QJsonObject &json)
{
    const JsonRecord record(json);
    RoomTheme theme;
    // "template_id" only counts when there is no "id". If neither gives a number, the default 1
    // stays.
    theme.id = int(jsonInteger(record.value(record.has("id") ? "id" : "template_id")).value_or(theme.id));
    theme.name = record.text("name", theme.name);
    theme.isDark = jsonBool(record.value("is_dark"));
    // An unknown picture isn't an error: the default stays.
    if (const QString image = record.text("background_image"); isBackgroundImage(image))
        theme.backgroundImage = image;
    for (const auto &[key, color] : colors) {
        const QString text = record.text(key);
        // An empty text counts as left out and keeps the default; only a text that can't be read
        // as a colour is refused.
        if (text.isEmpty())
            continue;
        theme.*color = parseColor(text);
        if (!(theme.*color).isValid())
            JsonRecord::refuse(key);
    }
    return theme;
}

QJsonObject roomThemeToJson(const RoomTheme &theme)
{
    QJsonObject json{
        {"id", theme.id}, {"name", theme.name}, {"background_image", theme.backgroundImage}, {"is_dark", theme.isDark}};
    for (const auto &[key, color] : colors)
        json.insert(key, (theme.*color).name(QColor::HexArgb).mid(1).toUpper());
    // Eight digits with alpha first and no "#": the opaque 0x1976D2 is "#ff1976d2" at first and is
    // sent as "FF1976D2".
    return json;
}
