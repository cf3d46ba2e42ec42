/*
 * Loads the shipped settings before the player's, since later values replace earlier ones;
 * catching inside the loop lets one file fail alone.
 */
#include "runtime/config/ConfigFiles.h"

#include "base/Log.h"
#include "base/fileio/FileIO.h"
#include "runtime/config/Config.h"

namespace Kesk::Config {

void LoadConfigFiles() {
    for (const wchar_t* file : {SystemSettings, UserSettings}) {
        try {
            if (FileIO::Exists(file)) ConfigInstance().Load(file);
        } catch (const Exception& error) { Log(Level::Fallback, L"%s is left out: %s", file, error.What()); }
    }
}

}
