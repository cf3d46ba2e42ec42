#pragma once

#include <pango/pangofc-fontmap.h>

namespace Kesk::Platform {

// The fonts that this process knows.
PangoFontMap* GetFontMap();

}
