/*
 * Describes a page of options as plain structs, each with a Fields function that pairs the names
 * in the file with its members. Reading a page calls for the fields of its parts in turn. The
 * order inside Option matters, since later fields are read according to earlier ones.
 */
#pragma once

#include "base/serializer/Stream.h"
#include "tools/options/values/FontData.h"

#include <vector>

namespace Kesk::Options {

// A page of options as a file describes it. Its texts are translated when it is loaded.
struct DynamicOptionInfo {
    static constexpr auto TypeName = L"DynamicOptionInfo";

    struct Page {
        static constexpr auto TypeName = L"OptionConfig";
        std::wstring Title;
        FontData TitleBarFont, OptionNameFont, ComboItemFont;

        void Fields(auto& f) {
            f(L"Title", Title);
            f(L"TitleBarFont", TitleBarFont);
            f(L"OptionNameFont", OptionNameFont);
            f(L"ComboItemFont", ComboItemFont);
        }
    };

    struct Property {
        static constexpr auto TypeName = L"Property";
        // The value is text even where it is a number; CustomGraphicsConfig converts it when it
        // compares it with the adapter's limit.
        std::wstring Name, Value;

        void Fields(auto& f) {
            f(L"Name", Name);
            f(L"Value", Value);
        }
    };

    struct Option {
        static constexpr auto TypeName = L"Option";
        enum Kind : int32_t { Check, List, Slider };
        std::wstring Key, Name, Description, Description2;
        int32_t MinValue = 0, MaxValue = 0; // of a check box: off and on
        Kind Type = Check;
        bool Reversed = false;
        // Filled only for the type List.
        std::vector<Property> ItemList;

        void Fields(auto& f) {
            f(L"Key", Key);
            f(L"Name", Name);
            f(L"Description", Description);
            f(L"Description2", Description2);
            f(L"MinValue", MinValue);
            f(L"MaxValue", MaxValue);
            f(L"Type", Type);
            f.Optional(L"Reversed", Reversed);
            // Type has to be read before this line, as the other kinds have no items.
            if (Type != List) return;
            // Items come in two forms: ItemList gives each a name and a value, itemlist only
            // names.
            if (!f.IsMissing(L"ItemList")) return f(L"ItemList", ItemList);
            // Names are numbered from MinValue, which must be read by now: with 1, the names
            // "low", "mid" and "high" get "1", "2" and "3", as the list grows by one each time.
            for (auto& name : f.template Read<std::vector<std::wstring>>(L"itemlist"))
                ItemList.push_back({name, std::to_wstring(MinValue + std::ssize(ItemList))});
        }
    };

    static DynamicOptionInfo Load(const std::wstring& file, Serializer::Key record);

    Page OptionConfig;
    std::vector<Option> Options;

    void Fields(auto& f) {
        f(L"OptionConfig", OptionConfig);
        f(L"Options", Options);
    }
};

}
