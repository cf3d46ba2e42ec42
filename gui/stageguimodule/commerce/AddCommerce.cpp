#include "gui/stageguimodule/commerce/AddCommerce.h"

#include "gui/stageguimodule/commerce/CBankDlg.h"
#include "gui/stageguimodule/commerce/CExchangeDlg.h"
#include "gui/stageguimodule/commerce/CPlayerStoreDlg.h"
#include "gui/stageguimodule/commerce/CShopDlg.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

namespace {

// Takes the player into the shop whose area he has walked into, and keeps the game's keys from him meanwhile.
class ShopVisit : public Feature {
public:
    explicit ShopVisit(StageGUIBase& gui) : Feature(gui.state) {
        Hear(gui.commands[L"OpenShopArea"],
            [this](const std::wstring& number) { state.shop.RequestEnterShop(StringUtil::ToInt(number)); });
        Hear(state.shop.visitChanged, [this, &gui] { lock = state.doing.shopping ? gui.LockInput() : nullptr; });
    }

private:
    std::shared_ptr<void> lock;
};

}

void AddCommerce(StageGUIBase& gui) {
    gui.Add<ShopVisit>();
    gui.Add<CShopDlg>();
    gui.Add<CBankDlg>();
    gui.Add<CExchangeDlg>();
    gui.Add<CPlayerStoreDlg>();
}

}
