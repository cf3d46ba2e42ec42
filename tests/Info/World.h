#pragma once

namespace Kesk::Tests {

// Writes the XML files of a sound little game database below "Database", with this many numbered records:
// Item0, Npc0, and Action0 of the template "Monster".
void WriteWorld(int items = 5, int npcs = 3, int actions = 4);

}
