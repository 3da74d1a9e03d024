// Enumerations that views know as members of `Tavu`: Tavu.Gender.Male.
#pragma once

#include <QMetaEnum>

namespace Tavu {
Q_NAMESPACE
Q_CLASSINFO("RegisterEnumClassesUnscoped", "false") // without this, views would know it as Tavu.Male, too

enum class RoomConnectionState { Disconnected, Connecting, Connected, Reconnecting };
Q_ENUM_NS(RoomConnectionState)

// What a guest is asked to sign in for.
enum class GuestSignInFeature { AiChat, GiftShowcase, GiftShowcaseSocial, LuckyWheel, PrivateChat, SendGift };
Q_ENUM_NS(GuestSignInFeature)

enum class MuteType { All, Mic, Camera, Chat, Private };
Q_ENUM_NS(MuteType)

enum class RegistrationType { Registered, Premium };
Q_ENUM_NS(RegistrationType)

enum class Gender { Male, Female };
Q_ENUM_NS(Gender)

enum class RoomListSegment { Premium, Countries, Favorites }; // the tabs of the list of rooms
Q_ENUM_NS(RoomListSegment)

enum class BubbleAlignmentMode { Standard, AllRight, AllLeft }; // stored by number
Q_ENUM_NS(BubbleAlignmentMode)

// Why the program was left or restarted while the user was in a room, to which it brings him back.
enum class PendingRoomRejoinReason { MusicMode, VoiceMode, Settings, Background, GuestSignIn };
Q_ENUM_NS(PendingRoomRejoinReason)

enum class ProfileStatAnimation { BounceIn, BounceInLeft, BounceInRight, FlipInY }; // how a profile's numbers appear
Q_ENUM_NS(ProfileStatAnimation)

// A member's program may restart to change how it treats sound (see room/AudioTransitions.h): for the talk of several
// people, or for that of one.
enum class AudioTransitionMode { Generic, ToShared, ToSolo };
Q_ENUM_NS(AudioTransitionMode)

enum class EntryHintTheme { LuckyWheel, TalkChallenge }; // the looks of the hints that appear when a room is entered
Q_ENUM_NS(EntryHintTheme)

} // namespace Tavu

using Tavu::AudioTransitionMode;
using Tavu::BubbleAlignmentMode;
using Tavu::EntryHintTheme;
using Tavu::Gender;
using Tavu::GuestSignInFeature;
using Tavu::MuteType;
using Tavu::PendingRoomRejoinReason;
using Tavu::ProfileStatAnimation;
using Tavu::RegistrationType;
using Tavu::RoomConnectionState;
using Tavu::RoomListSegment;

// The member's name as stored records and the service write it: "giftShowcase".
template <typename Enum>
QString memberName(Enum member)
{
    QString name = QString::fromLatin1(QMetaEnum::fromType<Enum>().valueToKey(int(member)));
    return name.isEmpty() ? name : name.replace(0, 1, name[0].toLower());
}

// The member of that name, or nothing.
template <typename Enum>
std::optional<Enum> memberNamed(const QString &name)
{
    const QMetaEnum members = QMetaEnum::fromType<Enum>();
    for (int i = 0; i < members.keyCount(); ++i) {
        if (memberName(Enum(members.value(i))) == name)
            return Enum(members.value(i));
    }
    return std::nullopt;
}
