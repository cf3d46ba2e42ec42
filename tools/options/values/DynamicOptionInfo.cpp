/*
 * Reads a page of options, replaces its texts with their translations and checks each option.
 */
#include "tools/options/values/DynamicOptionInfo.h"

#include "runtime/resource/Resource.h"

namespace Kesk::Options {

DynamicOptionInfo DynamicOptionInfo::Load(const std::wstring& file, Serializer::Key record) {
    auto info = Resource::ResourceInstance().OpenReader(file)->Read<DynamicOptionInfo>(record);
    auto translate = [](auto&... texts) { ((texts = Locale::LocalizeText(texts)), ...); };
    translate(info.OptionConfig.Title);
    for (Option& option : info.Options) {
        translate(option.Name, option.Description, option.Description2);
        for (Property& item : option.ItemList) translate(item.Name, item.Value);
        // A slider from 0 to 0 or a list without items fails, while a check box passes with any
        // range. One bad option rejects the whole page.
        bool isValid = option.Type == Option::Check || (option.Type == Option::List && !option.ItemList.empty()) ||
                       (option.Type == Option::Slider && option.MinValue < option.MaxValue);
        if (!isValid) throw Fail(L"Invalid Arguments: %s Type:%d", option.Key, option.Type);
    }
    return info;
}

}
