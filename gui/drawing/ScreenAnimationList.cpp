/*
 * Loads a group of animated sprites from tables and drives them as one. GetRecords copies the
 * records and lets each constructor alter the steps before the sprites are built from them. After
 * that every call goes to all sprites in list order, which is also the order of drawing.
 */
#include "gui/drawing/ScreenAnimationList.h"

#include "gui/core/GUIManager.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

using Math::Vector2;

// The records of a list with a change to each step.
static std::vector<UiTableRecord> GetRecords(const std::wstring& listFile, auto change) {
    std::vector<UiTableRecord> records;
    for (const auto& [index, file] : GetUiTable<StringIndexTable>(listFile))
        for (auto& [key, step] : records.emplace_back(GetUiTable<UiTableRecord>(file.WString)).ActionTable)
            change(step);
    return records;
}

ScreenAnimationList::ScreenAnimationList(const std::vector<UiTableRecord>& records)
    : animations(records.begin(), records.end()) {}

ScreenAnimationList::ScreenAnimationList(const std::wstring& listFile, bool scaleToScreen)
    : ScreenAnimationList(GetRecords(listFile, [=](ActionInfo& step) {
          if (!scaleToScreen) return;
          // The size is read when the list is built, and a later change of resolution isn't
          // followed. On a screen of 1280 x 960 the point 512, 384 becomes 640, 480.
          Vector2 screen = GUIManager::Instance().GetScreenSize();
          for (Vector2* point : {&step.MoveFrom, &step.MovePos})
              *point = {point->x * screen.x / 1024, point->y * screen.y / 768};
      })) {}

ScreenAnimationList::ScreenAnimationList(const std::wstring& listFile, const SpriteRegion& picture)
    : ScreenAnimationList(GetRecords(listFile, [&](ActionInfo& step) { step.SrcPos = picture.Position; })) {}

void ScreenAnimationList::SetPlay(bool play) {
    for (auto& animation : animations) animation.SetLoop(play);
}

bool ScreenAnimationList::IsPlaying() const {
    // True until the longest animation has ended, and false for an empty list.
    return std::ranges::any_of(animations, &AnimatedScreenSprite::IsRunning);
}

void ScreenAnimationList::SetVisible(bool visible) {
    for (auto& animation : animations) animation.SetVisible(visible);
}

void ScreenAnimationList::SetPosition(Vector2 to) {
    for (auto& animation : animations) animation.SetPosition(to);
}

void ScreenAnimationList::SetOffset(Vector2 to) {
    for (auto& animation : animations) animation.SetOffset(to);
}

void ScreenAnimationList::Update(float seconds) {
    for (auto& animation : animations) animation.Update(seconds);
}

void ScreenAnimationList::Draw() const {
    for (const auto& animation : animations) animation.Draw();
}

}
