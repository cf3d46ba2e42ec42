#pragma once

namespace Kesk::Config {

// Of the working directory: what the game comes with, and what the player has set above it.
constexpr auto SystemSettings = L"SystemConfig.xml", UserSettings = L"config.xml";

// For the programs beside the client, which change neither: reads both, and leaves out one that is missing or damaged.
void LoadConfigFiles();

}
