#include "gui/stageguimodule/cash/CashItemUses.h"

#include "base/Trim.h"
#include "base/cryption/Encrypt.h"
#include "displaydata/DHtmlPopup.h"
#include "displaydata/DisplayDatabase.h"
#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/Mission.h"
#include "gui/clientlogic/item/ItemRules.h"
#include "gui/clientlogic/item/Shop.h"
#include "gui/slots/MoneyField.h"
#include "runtime/config/Config.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using namespace ClientLogic::Item;

CashItemUses::CashItemUses(StageGUIBase& stage) : Feature(stage.state), gui(stage) {
    Hear(state.inventory.uses[L"CharacterSlot"], [this](const HeldItem& item) {
        gui.Ask(Message(L"Stage_Ask_AddCharacterSlot"),
            [=, this] { WhenFree([=, this] { state.inventory.UseItemEx(item); }); });
    });
    Hear(state.inventory.uses[L"Megaphone"], [this](const HeldItem& item) { Shout(item); });
    Hear(state.inventory.uses[L"Store"], [this](const HeldItem& item) { CallShop(item); });
    Hear(gui.commands[L"WebItemShop"], [this](const auto&) { OpenWebItemShop(); });
}

void CashItemUses::Shout(const HeldItem& megaphone) {
    constexpr int UsualLength = 40;
    int length = GetItemPropertyNumber(*megaphone.stack.info, L"MessageLength");
    gui.Ask(TextQuestion(Message(L"ShoutChat"), length > 0 ? length : UsualLength, [=, this](std::wstring text) {
        Trim(text);
        if (text.empty()) return;
        WhenFree([=, this] {
            if (state.inventory.UseItemEx(megaphone, {text})) state.notices.Box(L"Stage_UseItem_Megaphone");
        });
    }));
}

void CashItemUses::CallShop(const HeldItem& bell) {
    const ItemInfo& item = *bell.stack.info;
    const std::wstring& allowed = GetItemPropertyText(item, state.place.IsSquare()   ? L"UseInSquare"
                                                            : state.mission.campfire ? L"UseInCampfire"
                                                                                     : L"UseInStage");
    if (allowed.empty() || allowed == L"0") return state.notices.Box(L"UseItem_ThisPlace_Impossible");
    gui.Ask(Message(L"Stage_Ask_RemoteShopUseItem",
                {{L"Runtime.Price", GetMoneyText(GetItemPropertyNumber(item, L"Fee"))}}),
        [=, this] { WhenFree([=, this] { state.shop.CallRemoteShop(bell); }); });
}

// The address holds the password: it must never be logged.
void CashItemUses::OpenWebItemShop() {
    if (!state.place.IsSquare()) return state.notices.ServerMessage(SystemChatText(L"WebItemShop_Open_Error"));
    const auto& display = MirvoBase::DisplayDatabase::Instance();
    const auto* server = Find(display.ServerTable, uint32_t(state.session.serverCode));
    const std::wstring key = Setting(L"web", L"queryKey", L"");
    if (!server || server->CashWebpageAddr.empty() || key.empty())
        return state.notices.SystemMessage(SystemChatText(L"WebItemShop_None"));
    std::string query = Format("accountname=%s&passwd=%s&servercode=%d&charactername=%s&level=%d&class=%d",
        state.session.account, state.session.passwordDigest, state.session.serverCode,
        StringUtil::ToNarrow(state.session.hero.name), state.player.level, state.player.classType);
    DHtmlPopup::OpenHTMLPopup(
        StringUtil::ToNarrow(server->CashWebpageAddr + L"?" + Cryption::Encrypt(query, StringUtil::ToNarrow(key))));
}

}
