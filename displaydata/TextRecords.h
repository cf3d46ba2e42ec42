/*
 * Defines the records for texts and pictures on the screen and for the tables around them: shops,
 * quests, chat, server commands, play guides, loading images and input methods. They have no
 * behaviour beyond Fields, which names each member for the serializer. Larger records own smaller
 * ones by value, as a shop owns its pages and a page its texts and images. Reading the outermost
 * record therefore fills the whole tree, and copying it copies everything below.
 */
#pragma once

#include "base/serializer/Stream.h"

namespace Kesk::Vorxen::MirvoBase::Info {

struct UIText {
    static constexpr auto TypeName = L"UIText";
    std::wstring Font, Text;
    Math::Vector2 Position, DrawArea, DrawOption;

    void Fields(auto& f) {
        f(L"Font", Font);
        f(L"Text", Text);
        f(L"Position", Position);
        f.Optional(L"DrawArea", DrawArea);
        f.Optional(L"DrawOption", DrawOption);
    }
};

// Font file and font name are separate fields here, where UIText has a single Font string.
struct TextInfo {
    static constexpr auto TypeName = L"TextInfo";
    std::wstring FontFile, FontName, Text;
    Math::Vector2 ScreenPosition;
    int32_t Width = 0;

    void Fields(auto& f) {
        f(L"FontFile", FontFile);
        f(L"FontName", FontName);
        f(L"Text", Text);
        f(L"ScreenPosition", ScreenPosition);
        f(L"Width", Width);
    }
};

struct ImageInfo {
    static constexpr auto TypeName = L"ImageInfo";
    std::wstring Material;
    // Source and screen have a size each, so a picture can be stretched: a SrcSize of 64 by 64
    // with a ScreenSize of 128 by 128 asks for twice the size. Nothing here checks that the source
    // lies inside the material.
    Math::Vector2 SrcPosition, SrcSize, ScreenPosition, ScreenSize;

    void Fields(auto& f) {
        f(L"Material", Material);
        f(L"SrcPosition", SrcPosition);
        f(L"SrcSize", SrcSize);
        f(L"ScreenPosition", ScreenPosition);
        f(L"ScreenSize", ScreenSize);
    }
};

// Either list may be missing, so a page can be all text, all images or empty.
struct PageInfo {
    static constexpr auto TypeName = L"PageInfo";
    std::vector<TextInfo> TextInfos;
    std::vector<ImageInfo> ImageInfos;

    void Fields(auto& f) {
        f.Optional(L"TextInfos", TextInfos);
        f.Optional(L"ImageInfos", ImageInfos);
    }
};

struct EnchantShopInfo {
    static constexpr auto TypeName = L"EnchantShopInfo";
    std::wstring EnchantName;
    std::vector<PageInfo> PageList;
    // Read independently of PageList. Neither length is checked against the other, and both lists
    // may be empty but not absent.
    std::vector<float> CoolDownTimeList;

    void Fields(auto& f) {
        f(L"EnchantName", EnchantName);
        f(L"PageList", PageList);
        f(L"CoolDownTimeList", CoolDownTimeList);
    }
};

// What a non-player's shop sells, as hashes of the item names.
struct ShopItemsInfo {
    static constexpr auto TypeName = L"ShopItemsInfo";
    int32_t Type = 0;
    // To find an item here, its name must be hashed by the same function that made the list.
    std::vector<uint32_t> Items;

    void Fields(auto& f) {
        f(L"Type", Type);
        f(L"Items", Items);
    }
};

struct MsgActivityItemInfo {
    static constexpr auto TypeName = L"Kesk::Vorxen::MirvoBase::Info::MsgActivityItemInfo";
    std::wstring MainTitle;
    std::vector<std::wstring> MsgList;

    void Fields(auto& f) {
        f.Optional(L"MainTitle", MainTitle);
        f.Optional(L"MsgList", MsgList);
    }
};

struct EventCommand {
    static constexpr auto TypeName = L"EventCommand";
    // What this string stands for depends on Type: with 1 it belongs to a sound, with 2 to an
    // emoticon.
    std::wstring Event;
    uint32_t Type = 0; // 0 system text, 1 sound, 2 emoticon

    void Fields(auto& f) {
        f(L"Event", Event);
        f(L"Type", Type);
    }
};

// What happens when the server sends the command as a chat text.
struct ServerEventCommand {
    static constexpr auto TypeName = L"ServerEventCommand";
    std::wstring Command;
    // One command can set off several events, which stay in the order of the data.
    std::vector<EventCommand> EventList;

    void Fields(auto& f) {
        f(L"Command", Command);
        f(L"EventList", EventList);
    }
};

struct ChattingType {
    static constexpr auto TypeName = L"ChattingType";
    float BalloonTime = 0;
    // Both defaults join the path of a font file and the name of an entry with a bar.
    Locator BalloonFont = L"ui2/keskfont/old/fonts.xml|Default",
            DefaultFont = L"ui2/keskfont/old/ChattingFont.xml|Default";

    void Fields(auto& f) {
        f.Optional(L"BalloonTime", BalloonTime);
        f.Optional(L"BalloonFont", BalloonFont);
        f.Optional(L"DefaultFont", DefaultFont);
    }
};

struct QuestInfo {
    static constexpr auto TypeName = L"Kesk::Vorxen::MirvoBase::Info::QuestInfo";
    uint8_t Type = 0;
    std::wstring ShortComment, MainTopic, Category, DisplayName, BeginDescription, EndDescription,
        ClearConditionDescription, FlashPath;
    // The one field that may be missing, which leaves it off. The others are required, so a quest
    // without a FlashPath still has to give an empty one.
    bool ShowNextQuest = false;

    void Fields(auto& f) {
        f(L"Type", Type);
        f(L"ShortComment", ShortComment);
        f(L"MainTopic", MainTopic);
        f(L"Category", Category);
        f(L"DisplayName", DisplayName);
        f(L"BeginDescription", BeginDescription);
        f(L"EndDescription", EndDescription);
        f(L"ClearConditionDescription", ClearConditionDescription);
        f(L"FlashPath", FlashPath);
        f.Optional(L"ShowNextQuest", ShowNextQuest);
    }
};

struct PlayGuide {
    static constexpr auto TypeName = L"Kesk::Vorxen::MirvoBase::Info::PlayGuide";

    struct Letter {
        static constexpr auto TypeName = L"Kesk::Vorxen::MirvoBase::Info::PlayGuide::Letter";
        // The prefix is part of the keys, so it stays although the struct is already called
        // Letter. The lead and the detail message each have a font and a colour of their own; the
        // title has neither.
        std::wstring Letter_Title, Letter_LeadMessage, Letter_LeadMessageFont, Letter_LeadMessageColor,
            Letter_DetailMessage, Letter_DetailMessageFont, Letter_DetailMessageColor;

        void Fields(auto& f) {
            f.Optional(L"Letter_Title", Letter_Title);
            f.Optional(L"Letter_LeadMessage", Letter_LeadMessage);
            f.Optional(L"Letter_LeadMessageFont", Letter_LeadMessageFont);
            f.Optional(L"Letter_LeadMessageColor", Letter_LeadMessageColor);
            f.Optional(L"Letter_DetailMessage", Letter_DetailMessage);
            f.Optional(L"Letter_DetailMessageFont", Letter_DetailMessageFont);
            f.Optional(L"Letter_DetailMessageColor", Letter_DetailMessageColor);
        }
    };

    struct Quest {
        static constexpr auto TypeName = L"Kesk::Vorxen::MirvoBase::Info::PlayGuide::Quest";
        // Three messages, each made up of text, font and colour. Every part may be missing and is
        // then empty.
        std::wstring NotProprietyQuestLevel, NotProprietyQuestLevelFont, NotProprietyQuestLevelColor, AlreadyDone,
            AlreadyDoneFont, AlreadyDoneColor, HelpText, HelpTextFont, HelpTextColor;

        void Fields(auto& f) {
            f.Optional(L"NotProprietyQuestLevel", NotProprietyQuestLevel);
            f.Optional(L"NotProprietyQuestLevelFont", NotProprietyQuestLevelFont);
            f.Optional(L"NotProprietyQuestLevelColor", NotProprietyQuestLevelColor);
            f.Optional(L"AlreadyDone", AlreadyDone);
            f.Optional(L"AlreadyDoneFont", AlreadyDoneFont);
            f.Optional(L"AlreadyDoneColor", AlreadyDoneColor);
            f.Optional(L"HelpText", HelpText);
            f.Optional(L"HelpTextFont", HelpTextFont);
            f.Optional(L"HelpTextColor", HelpTextColor);
        }
    };

    // The key is 8 bits wide, so a level above 255 cannot be expressed, and a level has one letter
    // at most.
    std::map<uint8_t, Letter> Letters; // by the player's level
    Quest QuestMessage;

    void Fields(auto& f) {
        f.Optional(L"Letters", Letters);
        f.Optional(L"QuestMessage", QuestMessage);
    }
};

struct LoadingImageInfos {
    // This name differs from the struct's, and the one in CharacterImage repeats it. Renaming the
    // struct is no reason to touch either string.
    static constexpr auto TypeName = L"Kesk::Vorxen::MirvoBase::Info::LoadingImageInfoManager";

    struct CharacterImage {
        static constexpr auto TypeName = L"Kesk::Vorxen::MirvoBase::Info::LoadingImageInfoManager::CharacterImage";
        std::wstring UpperImage, LowerImage;

        void Fields(auto& f) {
            f(L"UpperImage", UpperImage);
            f(L"LowerImage", LowerImage);
        }
    };

    std::vector<CharacterImage> CharacterImages;
    std::vector<std::wstring> BackgroundImages;

    void Fields(auto& f) {
        f(L"CharacterImages", CharacterImages);
        f(L"BackgroundImages", BackgroundImages);
    }
};

struct ImeInfo {
    static constexpr auto TypeName = L"Kesk::Vorxen::MirvoBase::Info::ImeInfo";
    std::wstring Language;
    // There is a language and a sentence mode for native input and another such pair for
    // non-native input. The data must give all four, even where the value is 0.
    uint32_t ImeNativeLanguageMode = 0, ImeNativeSentenceMode = 0, ImeNonNativeLanguageMode = 0,
             ImeNonNativeSentenceMode = 0;

    void Fields(auto& f) {
        f(L"Language", Language);
        f(L"ImeNativeLanguageMode", ImeNativeLanguageMode);
        f(L"ImeNativeSentenceMode", ImeNativeSentenceMode);
        f(L"ImeNonNativeLanguageMode", ImeNonNativeLanguageMode);
        f(L"ImeNonNativeSentenceMode", ImeNonNativeSentenceMode);
    }
};

}
