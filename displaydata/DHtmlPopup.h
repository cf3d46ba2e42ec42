#pragma once

#include <string>

// The web pages of the game, which the desktop's browser shows.
namespace DHtmlPopup {

// Opens http and https pages only. Gives false when there is no browser.
bool OpenHTMLPopup(const std::string& address);

}
