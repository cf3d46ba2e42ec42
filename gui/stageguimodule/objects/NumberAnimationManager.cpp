/*
 * Turns hits and regeneration into numbers and words that rise on the screen. The handlers choose
 * a kind, and ShowNumber and ShowLabel store an animation with the place where it happened. Update
 * ages them and drops the old ones, while the Balloons pass projects each place anew, so they stay
 * put on the stage when the camera or the character moves.
 */
#include "gui/stageguimodule/objects/NumberAnimationManager.h"

#include "gui/clientlogic/Match.h"
#include "gui/clientlogic/ObjectTable.h"
#include "stagerenderer/StageRenderer.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

static const std::wstring Folder = L"ui2/Stage/Numbers/";

NumberAnimationManager::NumberAnimationManager(StageGUIBase& gui) : Feature(gui.state), gui(gui) {
    Hear(state.objects.hit, [this](const Hit& hit) { ChangeStatus(hit); });
    Hear(state.objects.regenerated, [this](const CharacterData& character, int hp, int mp) {
        bool player = character.AsPlayer();
        if (hp > 0) ShowNumber(player ? PlayerHeal : MonsterHeal, hp, character.serial);
        // A negative change is damage over time; the sign is dropped because the kind already
        // tells it.
        if (hp < 0) ShowNumber(player ? PlayerDot : MonsterDot, -hp, character.serial);
        if (mp > 0 && player) ShowNumber(PlayerMana, mp, character.serial);
    });
    Hear(gui.draw[StageGUIBase::Balloons], [this] { Draw(); });
}

void NumberAnimationManager::ChangeStatus(const Hit& hit) {
    constexpr int OwnThreshold = 5;
    uint32_t serial = hit.target.serial;
    // The watched character need not be the local player, so a spectator sees the numbers of the
    // one he follows.
    bool player = hit.target.AsPlayer(), own = serial == state.match.GetWatched();
    if (hit.flags & Hit::NoNumber || (!player && !hit.target.AsNpc())) return;

    // The first match wins: damage to a player looks the same whoever struck, and a critical or
    // heavy hit on a monster hides whose blow it was.
    Kind loss = player                                     ? PlayerDamage
                : hit.flags & (Hit::Critical | Hit::Heavy) ? Critical
                : state.objects.IsLocal(hit.attacker)      ? OwnBlow
                                                           : OthersBlow;
    // A miss shows the word in place of a number. For the watched character a change of 5 stays
    // hidden and 6 is shown; for others 1 is enough, and 0 never shows.
    if (hit.flags & Hit::Miss) ShowLabel(L"miss", 35, serial);
    else if (std::abs(hit.hpChange) > (own ? OwnThreshold : 0))
        ShowNumber(hit.hpChange < 0 ? loss : player ? PlayerHeal : MonsterHeal, std::abs(hit.hpChange), serial);
    // Mana appears only for the watched character, and not when he is dead unless one is
    // spectating.
    if (own && hit.mpChange > OwnThreshold && (hit.target.hpRatio > 0 || state.place.spectator))
        ShowNumber(PlayerMana, hit.mpChange, serial);
}

// The lift is the height of the character on the screen, plus the name. With root at y 400 and
// Head at 320 it is 80 + 24 = 104. It is measured once and kept, so the object may vanish
// afterwards.
NumberAnimationManager::Place NumberAnimationManager::Locate(uint32_t serial, float aboveName) const {
    constexpr float NameHeight = 24;
    return {gui.scene.GetObjectPosition(serial),
        gui.ToScreen(serial, L"root").y - gui.ToScreen(serial, L"Head").y + NameHeight + aboveName};
}

void NumberAnimationManager::ShowNumber(Kind kind, int value, uint32_t serial) {
    // Indexed by Kind, so the order must match the enum. Miss is far outside and must not come
    // here.
    constexpr const wchar_t* Files[] = {L"playerdmg", L"playerheal", L"playermpregen", L"monsterDmgFromLocalPlayer",
        L"monsterDmgFromPlayer", L"monsterheal", L"criticaldmg", L"playerDotdmg", L"monsterDotdmg"};
    // The sprite needs the number of digits, 3 for 120. A minus sign would count as one, so
    // callers pass positive values.
    AnimatedScreenSprite sprite(
        GetUiTable<UiNumberRecord>(Folder + Files[kind] + L"Ani.xml"), int(std::to_string(value).size()));
    sprite.SetNumber(value);
    sprite.SetLoop(true);
    numbers.push_back({Locate(serial), kind, value, std::move(sprite)});
    // The back comes first because words are drawn in the order they were added.
    if (kind == Critical)
        for (const wchar_t* name : {L"criticalBack", L"critical"}) ShowLabel(name, 100, serial);
}

void NumberAnimationManager::ShowLabel(const std::wstring& name, float lift, uint32_t serial) {
    words.push_back({Locate(serial, lift), ScreenAnimationList(Folder + name + L"LabelAni.xml")});
    words.back().animation.SetPlay(true);
}

void NumberAnimationManager::Update(float seconds) {
    // New entries go to the back with no age and all age alike, so the oldest is in front and
    // checking there is enough.
    constexpr float Life = 3;
    for (Number& number : numbers) number.sprite.Update(seconds), number.elapsed += seconds;
    for (Word& word : words) word.animation.Update(seconds), word.elapsed += seconds;
    while (!numbers.empty() && numbers.front().elapsed >= Life) numbers.pop_front();
    while (!words.empty() && words.front().elapsed >= Life) words.pop_front();
}

void NumberAnimationManager::Draw() {
    auto draw = [&](const Place& place, auto& picture) {
        picture.SetPosition(gui.ToScreen(place.position) - Math::Vector2{0, place.lift});
        picture.Draw();
    };
    // Words before numbers, so that the numbers lie on top.
    for (Word& word : words)
        if (word.animation.IsPlaying()) draw(word, word.animation);
    for (Number& number : numbers)
        if (number.sprite.IsRunning()) draw(number, number.sprite);
}

}
