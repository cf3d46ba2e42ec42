/*
 * Keeps the tutorial records and, for each character name, what was completed and which helps were
 * offered. Queries read the maps in memory and create no entries. Adding an offer or marking a
 * completion also changes memory alone, so the caller has to save afterwards; forgetting a
 * character saves by itself. A help moves from the offered list to the completed map once it is
 * marked complete, and both belong to the same file.
 */
#include "displaydata/TutorialInfoTable.h"

#include "base/Find.h"
#include "base/serializer/RecordFile.h"

#include <algorithm>

namespace Kesk::Vorxen::MirvoBase::Info {

static constexpr auto CompleteTableFile = L"completeTable.xml";

const Tutorial* TutorialInfoTable::GetBasicTutorialInfo(int32_t index) const {
    const Tutorial* tutorial = Find(TutorialInfos, index);
    if (!tutorial) Log(Level::Info, L"There is not Tutorial :: Index:%d", index);
    return tutorial;
}

const Tutorial* TutorialInfoTable::GetComboTutorialInfo(int32_t classType, int32_t index) const {
    // The class is looked up before the index, so that the log can tell an unknown class from an
    // unknown index within a known class.
    auto* tutorials = Find(ComboTutorialInfos, classType);
    const Tutorial* tutorial = tutorials ? Find(*tutorials, index) : nullptr;
    if (!tutorials) Log(Level::Info, L"There is not ComboTutorial :: Class:%d", classType);
    else if (!tutorial) Log(Level::Info, L"There is not ComboTutorial :: Class:%d, Index:%d ", classType, index);
    return tutorial;
}

const HelpTutorial* TutorialInfoTable::FindTutorialInfo(int32_t index) const { return Find(HelpTutorialInfos, index); }

int32_t TutorialInfoTable::GetTutorialLevel(int32_t kind, int32_t index) const {
    // Combo levels are read from class 0, whatever class the character has. Help has no single
    // level here and gives 0, as does an unknown index.
    auto* tutorials = kind == Basic ? &TutorialInfos : kind == Combo ? Find(ComboTutorialInfos, 0) : nullptr;
    const Tutorial* tutorial = tutorials ? Find(*tutorials, index) : nullptr;
    return tutorial ? tutorial->Level : 0;
}

void TutorialInfoTable::LoadTutorialCompleteTable() {
    using Serializer::LoadRecord;
    // Each assignment replaces the whole table, so changes that were not saved are lost on
    // loading. The record names must match those used for saving.
    TutorialCompleteTable = LoadRecord<decltype(TutorialCompleteTable)>(CompleteTableFile, L"TutorialCompleteTable");
    CreatedHelpTutorialList =
        LoadRecord<decltype(CreatedHelpTutorialList)>(CompleteTableFile, L"CreatedHelpTutorialList");
}

void TutorialInfoTable::SaveTutorialCompleteTable() const {
    // Both tables share one file and are therefore written together, even if just one of them
    // changed.
    Serializer::KeepRecords(CompleteTableFile, [&](Stream& f) {
        f.Write(L"TutorialCompleteTable", TutorialCompleteTable);
        f.Write(L"CreatedHelpTutorialList", CreatedHelpTutorialList);
    });
}

void TutorialInfoTable::ForgetCharacter(Text character) {
    // The plus sign makes both erasures run; with || the second would be skipped after a hit in
    // the first. The file is written only if something was erased.
    if (TutorialCompleteTable.erase(character) + CreatedHelpTutorialList.erase(character)) SaveTutorialCompleteTable();
}

const std::map<int32_t, bool>& TutorialInfoTable::GetComplete(Text character, int32_t kind) const {
    return FindOrEmpty(FindOrEmpty(TutorialCompleteTable, character), kind);
}

bool TutorialInfoTable::IsTutorialComplete(Text character, int32_t kind, int32_t index) const {
    // Index -4 is answered from the entry of index 7.
    if (index == -4) index = 7;
    // The presence of the index counts, not the bool stored with it.
    return GetComplete(character, kind).contains(index) || (kind == Help && IsCreatedHelpTutorial(character, index));
}

void TutorialInfoTable::SetTutorialComplete(Text character, int32_t kind, int32_t index) {
    TutorialCompleteTable[character][kind][index] = true;
    if (kind != Help) return;
    std::vector<int32_t>& created = CreatedHelpTutorialList[character];
    auto found = std::ranges::find(created, index);
    // A help marked complete without having been offered is not in the list, and erasing end()
    // would be undefined.
    if (found != created.end()) created.erase(found);
}

std::vector<int32_t> TutorialInfoTable::GetCreatedHelpTutorials(Text character) const {
    return FindOrEmpty(CreatedHelpTutorialList, character);
}

void TutorialInfoTable::AddCreatedHelpTutorial(Text character, int32_t index) {
    // Duplicates are not filtered out here. The first offer for a character creates its list.
    CreatedHelpTutorialList[character].push_back(index);
}

bool TutorialInfoTable::IsCreatedHelpTutorial(Text character, int32_t index) const {
    return std::ranges::count(GetCreatedHelpTutorials(character), index);
}

bool TutorialInfoTable::IsHelpHistoryEmpty(Text character) const {
    return GetComplete(character, Help).empty() && GetCreatedHelpTutorials(character).empty();
}

}
