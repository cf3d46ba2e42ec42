#pragma once

#include <string>
#include <vector>

namespace Kesk::Vorxen::Database {

// Reads the XML files of the game database and tells what can't be read and which records name something that isn't
// there, each with its file.
std::vector<std::wstring> CheckDatabase();

}
