/*
 * Turns messages into short text. A Line receives a message from the stream piece by piece: Enter
 * and Leave put brackets around nested values, SetValue adds a field unless it says nothing, and
 * hashes known to the game data appear as names. Note then puts those who hear the same message
 * into one line.
 */
#include "tests/practice/Minutes.h"

#include "practice/world/World.h"

#include <ranges>
#include <regex>

namespace Kesk::Vorxen::Practice {

using StringUtil::ToUtf8;

// Starts a new line if the message differs from the latest or the same person hears it again.
// Otherwise the name goes in front of the colon, message.size() + 3 from the end, where the 3 are
// colon, space and line break: "Ori: Chat" becomes "Ori, Una: Chat".
void Minutes::Note(const std::string& name, const std::string& message) {
    if (std::exchange(latest, message) != message || !hearers.insert(name).second) {
        hearers = {name};
        text += "    " + name + ": " + message + "\n";
    } else text.insert(text.size() - message.size() - 3, ", " + name);
}

// The data's own names by their hashes.
static std::map<std::string, std::string> CollectNames() {
    std::map<std::string, std::string> names;
    auto add = [&](const Info::Name& name) { names[std::to_string(name.hash)] = ToUtf8(name.text); };
    const auto& data = GetData();
    for (const auto& item : data.itemInfoManager.Items | std::views::values) add(item.Id);
    for (const auto& npc : data.npcInfoManager.Npcs | std::views::values) add(npc.Name);
    for (const auto& thing : data.miscInfoManager.MISCs | std::views::values) add(thing.Name);
    for (const auto& bundle : data.stateBundleInfoManager.stateBundles | std::views::values) add(bundle.name);
    for (const auto& group : data.stageGroupManager.StageGroups | std::views::values) add(group.Name);
    for (const auto& list : data.skillInfoManager.SkillInfoLists)
        for (const auto& group : list.SkillGroups) add(group.Name);
    for (const auto& actor : data.actionInfoManager.actionMap | std::views::values)
        for (const auto& action : actor.actions | std::views::values) add(action.actionName);
    return names;
}

// With no more than two decimals. The ports and keys of a connection are new each time.
void Minutes::Line::SetValue(Serializer::Key key, std::string_view value) {
    static const std::map<std::string, std::string> names = CollectNames();
    // Digits are cut, not rounded: 1.239 becomes 1.23. A minus before a bare zero goes too, so
    // (-0, 1, 0) becomes (0, 1, 0).
    static const std::regex details(R"((\.\d\d)\d+|-(0[,)]))");
    const std::wstring_view field = key.text;
    const bool saysNothing = value.empty() || value == "0" || value == "false" || value == "(0, 0, 0)";
    // List elements are kept even when zero, since leaving one out would shift the others.
    if (field == L"Port" || field == L"KeyCode" || (saysNothing && field != L"item")) return;
    const std::string* name = Find(names, std::string(value));
    text += Separate(key) + (field == L"item" ? "" : " ");
    text += name ? *name : std::regex_replace(std::string(value), details, "$1$2");
}

// The outermost object gives only its type name and no bracket; Describe cuts off the one that
// Leave adds for it.
void Minutes::Line::Enter(Serializer::Key key, Serializer::Key type) {
    text += text.empty() ? ToUtf8(type.text) : Separate(key) + "(";
}

// Two objects in a list come out as Rooms((Id 1), (Id 2)).
std::string Minutes::Line::Separate(Serializer::Key key) const {
    const std::string name = key.text == std::wstring_view(L"item") ? "" : ToUtf8(key.text);
    return (text.ends_with('(') ? "" : text.ends_with(')') ? ", " : " ") + name;
}

}
