/*
 * Holds all that is shown over one figure. The owner writes positions, flags and gauges and
 * switches the public optional parts on and off; the private parts change through the methods.
 */
#pragma once

#include "gui/drawing/ScreenAnimationList.h"
#include "gui/drawing/SpriteGauge.h"
#include "gui/stageguimodule/objects/ObjectIcons.h"
#include "net/protocol/GuildRecords.h"

#include <optional>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// What is drawn over one figure: gauges and names, and above them balloons and icons.
class ScreenObject {
public:
    // Fonts are those of ScreenObjectFont.xml.
    void SetNameLabel(const std::wstring& text, const std::wstring& font);
    void SetGuild(const std::optional<KeskGuildInfo>& guild, const std::wstring& font, const std::wstring& markFile);
    void ShowChatBalloon(const std::wstring& text, int chatType);
    void RunLevelUpAnimation();
    void StartReviveCountdown();

    // Call once a frame, after the positions and flags are set and before either Render method.
    void Update(float seconds);
    void RenderLabels();
    void RenderOverlays(Math::Vector2 viewer);

    Math::Vector2 feet, head;
    // Without `visible` just the icons remain; without `labelsShown` just gauges, name and guild
    // go.
    bool visible = false, labelsShown = true;
    std::optional<SpriteGauge> hpGauge, mpGauge;
    std::optional<CPlayerStoreBalloonObject> store;
    std::map<int, IconBalloon> icons; // by their number
    std::optional<VoiceChatObjectDisplay> call;
    std::optional<ObjectDirectionDisplay> direction;
    std::optional<AnimatedScreenSprite> reviveCount;

private:
    // Its mere presence gives the labels a second line.
    struct Guild {
        Label label;
        SpriteGroup mark{UiResourceTables::Instance().guildMark}, gradeMark{UiResourceTables::Instance().bestGuildMark};
    };

    void ArrangeLabels();

    Math::Vector2 top; // of the name
    Label name;
    std::optional<Guild> guild;
    std::optional<ChatBalloon> balloon;
    std::optional<ScreenAnimationList> levelUp;
    // When one of these is over, Update removes the balloon or the revive count.
    Fade balloonTime, reviveTime;
};

}
