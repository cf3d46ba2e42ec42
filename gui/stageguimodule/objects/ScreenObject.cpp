/*
 * Stacks everything that floats over one figure, upwards from its head. Each frame Update ages the
 * timed parts and works out the point `top` from `head`; RenderLabels then draws gauges, name and
 * guild by it, and RenderOverlays goes on above with sign, icons, balloon and call. So positions
 * and visibility flags must be set before Update, and both drawing passes rely on its result.
 */
#include "gui/stageguimodule/objects/ScreenObject.h"

#include "displaydata/DisplayDatabase.h"
#include "gui/core/GUIManager.h"
#include "net/protocol/Constants.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using Math::Vector2;

constexpr float LineHeight = 15, Tail = 16;
static const std::wstring Fonts = L"ui2/KeskFont/New/ScreenObjectFont.xml|";

void ScreenObject::SetNameLabel(const std::wstring& text, const std::wstring& font) { name = {Fonts + font, text}; }

void ScreenObject::SetGuild(
    const std::optional<KeskGuildInfo>& info, const std::wstring& font, const std::wstring& markFile) {
    guild.reset();
    // The old guild is dropped first, so no info or an id of 0 leaves none, and ArrangeLabels goes
    // back to one line.
    if (!info || !info->GuildId) return;
    auto& [label, mark, gradeMark] = guild.emplace(Label(Fonts + font, info->GuildName));
    mark.SetRealTexture(markFile);
    mark.SetVisible(true);
    auto* look = MirvoBase::DisplayDatabase::Instance().FindGuildDisplayInfo(uint8_t(info->GuildLevel));
    if (!look) return;
    label.SetColor({look->LabelColor.x, look->LabelColor.y, look->LabelColor.z, 1});
    // This empties the text but keeps the guild, so ArrangeLabels still leaves room for two lines
    // beside the marks.
    if (!look->Label) label = {};
    mark.SetVisible(look->GuildMark);
    mark.GetQuad(0).size = look->GuildMarkSize;
    gradeMark.SetVisible(look->BestGuildMark);
    gradeMark.GetQuad(0).size = look->BestGuildMarkSize;
}

void ScreenObject::ShowChatBalloon(const std::wstring& text, int chatType) {
    const auto& look = FindOrEmpty(MirvoBase::DisplayDatabase::Instance().ChattingTypes, chatType);
    // A type without a balloon time shows nothing and leaves an earlier balloon as it was.
    if (!look.BalloonTime) return;
    auto& tables = UiResourceTables::Instance();
    balloon.emplace(chatType == Constants::TeamChat ? tables.chatSkyColorBalloon : tables.chatBalloon,
        look.BalloonFont.ToWString(), text, 120);
    balloonTime = {look.BalloonTime};
}

void ScreenObject::RunLevelUpAnimation() { levelUp.emplace(UiAnimationTables::Instance().levelUp).SetPlay(true); }

void ScreenObject::StartReviveCountdown() {
    reviveCount.emplace(GetUiTable<UiNumberRecord>(L"ui2/Animations/PvpStage/DeadState/ReviveCountAnimation.xml"), 1);
    reviveCount->SetLoop(true);
    reviveTime = {3};
}

void ScreenObject::Update(float seconds) {
    auto age = [&](auto& part, Fade& time) {
        time.Update(seconds);
        if (time.IsOver()) part.reset();
    };
    age(balloon, balloonTime);
    age(reviveCount, reviveTime);
    // A call carries its own time, so it must exist before that can be read. The reset in `age`
    // destroys the time too, so nothing may touch it afterwards.
    if (call) age(call, call->time);
    if (reviveCount) {
        // Counts 2, 1, 0: after 0.4 seconds it shows 2, after 1.7 it shows 1, from 2 on it shows
        // 0.
        reviveCount->SetNumber(std::max(2 - int(reviveTime.elapsed), 0));
        reviveCount->Update(seconds);
    }
    if (levelUp) levelUp->Update(seconds);
    if (levelUp && !levelUp->IsPlaying()) levelUp.reset();
    ArrangeLabels();
}

// From the head upwards: magic, health, the guild, the name.
void ScreenObject::ArrangeLabels() {
    top = {std::trunc(head.x), std::trunc(head.y) - 10};
    // With labels hidden, `top` stays just above the head, so icons don't hang over an empty gap.
    if (!visible || !labelsShown) return;
    for (auto* gauge : {&mpGauge, &hpGauge}) {
        if (!*gauge) continue;
        top.y -= (*gauge)->GetFillSize().y + 3;
        (*gauge)->SetPosition({top.x - (*gauge)->GetSize().x / 2, top.y});
    }
    // With a head at 200, `top` starts at 190; a health gauge 5 high moves it to 182, and a name
    // with a guild to 150.
    top.y -= LineHeight * (guild ? 2 : 1) + 2;
    if (store) store->SetAnchor(top - Vector2{0, Tail});
}

void ScreenObject::RenderLabels() {
    if (!visible || !labelsShown || !GUIManager::Instance().IsNearScreen(head)) return;
    if (mpGauge) mpGauge->Draw();
    if (hpGauge) hpGauge->Draw();
    name.Draw(top);
    if (!guild) return;

    // The marks stand left and right of both lines.
    Vector2 second = top + Vector2{0, LineHeight};
    Vector2 half{std::trunc(std::max(name.GetSize().x, guild->label.GetSize().x) / 2) + 2, 0};
    guild->label.Draw(second);
    guild->mark.GetQuad(0).Align(Right, second - half);
    guild->mark.Draw();
    guild->gradeMark.GetQuad(0).Align(Left, second + half);
    guild->gradeMark.Draw();
}

// The call and the direction are drawn even when the head is far off the screen, which is what
// they are for.
void ScreenObject::RenderOverlays(Vector2 viewer) {
    constexpr float IconHeight = 36;
    const bool isNear = GUIManager::Instance().IsNearScreen(head);
    Vector2 free = top; // above all that is drawn so far
    if (visible && isNear && store) free.y = store->Render();
    if (isNear)
        for (auto& [number, icon] : icons) icon.Draw(free), free.y -= IconHeight;
    if (!visible) return; // in a shop only the icon tells where he is
    if (isNear) {
        if (balloon) {
            // The call stands at `free`, so the balloon must rise by one more icon: from 150 to 98
            // with a call, to 134 without.
            balloon->SetAnchor(free - Vector2{0, Tail + (call ? IconHeight : 0)});
            balloon->Draw();
        }
        auto drawAtHead = [&](auto& animation) {
            if (!animation) return;
            animation->SetOffset(head);
            animation->Draw();
        };
        drawAtHead(levelUp);
        drawAtHead(reviveCount);
    }
    if (call) call->Render(free, viewer);
    if (direction) direction->Render(feet);
}

}
