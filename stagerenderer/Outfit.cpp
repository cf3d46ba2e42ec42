/*
 * Keeps the worn meshes by part as items change, and builds the display's parts anew from them.
 */
#include "stagerenderer/Outfit.h"

namespace Kesk::Vorxen::Mirvo::StageRenderer {

using namespace Constants;

// One of the two items may be null, but not both.
bool Outfit::Change(const Database::Info::ItemInfo* on, const Database::Info::ItemInfo* off) {
    auto exists = [](int part) { return part >= 0 && part < Parts; };
    int part = (on ? on : off)->EquipParts;
    if (part >= Necklace && part <= Earring) return false;
    // The old item comes first: a part that both cover is uncovered, then covered again by the new
    // one.
    for (const auto* item : {off, on})
        if (item)
            for (int other : item->OnePiece)
                if (exists(other)) covered[other] = item == on;
    if (exists(part)) partNames[part] = on ? on->MeshName : L"";
    return true;
}

void Outfit::Apply(Display::ICharacter& display, ClassType type) const {
    display.ClearParts();
    if (type == Dod) display.SetPart(L"Dod_Eyelid", true);
    for (int part :
        {CashWeapon, CashHead, CashBody, CashHand, CashLeg, CashFoot, CashSupport, Mask, Back, Hip, Extra1, Extra2}) {
        std::wstring usual = GetDefaultPartName(type, part), mesh = partNames[part];
        bool hasPlainPart = part <= CashSupport && !(part == CashSupport && type == Dore);
        // The plain parts are numbered from 0 in the order of the cash ones, so CashWeapon falls
        // back to part 0.
        if (hasPlainPart && (mesh.empty() || mesh == usual)) mesh = partNames[part - CashWeapon];

        display.SetPart(usual, false);
        if (covered[part] || (part == CashWeapon && !weaponShown) || (part == CashSupport && !supportShown)) continue;
        display.SetPart(mesh, true);
        // A mesh that the display lacks gives way to the usual one.
        if (!display.HasPart(mesh)) display.SetPart(usual, true);
    }
}

}
