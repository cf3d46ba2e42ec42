/*
 * Guards the one messenger client behind state flags, so that game code can call it whether or not
 * a log-in took place. Logging out, level changes and notices need an attached and logged-in
 * client; the server code and character removal pass straight through. AttachAuth sets the
 * attached flag, and GetLoginFailure turns its codes into texts.
 */
#include "publisher/GarnoManager.h"

#include <loki/Singleton.h>

namespace Kesk::Vorxen::GarnoManager {

GarnoManager& GarnoManager::Instance() { return Loki::SingletonHolder<GarnoManager>::Instance(); }

GarnoManager::GarnoManager(std::unique_ptr<GrcoGame::IService> service)
    : service(std::move(service)), client(*this->service) {}

int GarnoManager::AttachAuth() {
    if (!isInitialized) return ModuleNotInitialized;
    // Local refusals reuse the service's codes, 30002 above and 20015 here, so GetLoginFailure can
    // name them too.
    if (authText.empty() || isLoginOff) return InvalidPassport;
    int code = client.AttachAuth(authText);
    if (code == 0) isAttached = true;
    return code;
}

void GarnoManager::SetSelectServerCode(uint8_t code) {
    client.serverCode = code;
    Log(Level::Info, L"[Garno] ServerCode - %d", code);
}

void GarnoManager::OnWindowMessage(uint32_t message, uint64_t wParam, int64_t lParam) {
    if (isInitialized) client.OnWindowMessage(message, wParam, lParam);
}

// Without a log-in the reply is 1 and nothing is sent.
uint32_t GarnoManager::LogoutVirtual() { return IsReady() ? client.LogoutVirtual() : 1; }

uint32_t GarnoManager::ChangeMyLevel(uint32_t classType, uint32_t level, uint32_t pvpLevel, uint8_t flags) {
    return IsReady() ? client.ChangeMyLevel(classType, level, pvpLevel, flags) : 0;
}

bool GarnoManager::SendCustomNotify(int type, const std::wstring& text) {
    return IsReady() && client.SendCustomNotify(type, text);
}

std::wstring GetLoginFailure(int code) {
    static constexpr std::pair<int, const wchar_t*> failures[] = {
        {20000, L"kLoginAuth_ServerFailed"},
        {20003, L"kLoginAuth_NotAllowedLocale"},
        {20006, L"kLoginAuth_WrongID"},
        {20007, L"kLoginAuth_BlockedIP"},
        {20008, L"kLoginAuth_TempBlockedByLoginFail"},
        {20009, L"kLoginAuth_TempBlockedByWarning"},
        {20010, L"kLoginAuth_BlockedByAdmin"},
        {20015, L"kLoginAuth_InvalidPassport"},
        {20021, L"kLoginAuth_NotAllowedServer"},
        {20025, L"kLoginAuth_UserNotExists"},
        {20026, L"kLoginAuth_WrongPassword"},
        {20027, L"kLoginAuth_WithdrawnUser"},
        {20028, L"kLoginAuth_WrongOwner"},
        {30002, L"kLoginAuth_ModuleNotInitialized"},
        {30003, L"kLoginAUth_ModuleInitializeFailed"},
    };
    for (auto& [known, name] : failures)
        if (known == code) return Format(L"$UI.Global.GXErrorMessage.%s$", name);
    return L"Unknown AttachAuth Error.";
}

}
