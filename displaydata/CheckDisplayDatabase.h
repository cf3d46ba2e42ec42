#pragma once

#include <string>
#include <vector>

namespace Kesk::Vorxen::MirvoBase {

// Reads the XML files of the display data and tells what can't be read and which records name something that isn't
// there, in the files or in the game database, each with its file.
std::vector<std::wstring> CheckDisplayDatabase();

}
