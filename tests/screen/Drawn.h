#pragma once

#include "tests/screen/GameScreen.h"

#include <functional>
#include <source_location>

namespace Kesk::Tests {

// What one call draws: a number, a name, a balloon.
struct Drawn {
    // A text with its colour, or the pictures that its pieces come from: "Hud/digits+34" begins 34 pixels into one.
    std::string what;
    Math::Rect place; // of a text only the point that it lies around

    Math::Vector2 GetMiddle() const { return {(place.left + place.right) / 2, (place.top + place.bottom) / 2}; }
};

// What this would draw outside of the widgets, from back to front.
std::vector<Drawn> ReadDrawn(GameScreen& screen, const std::function<void()>& draw);

// Compares that with shown/NAME.txt beside the test, places to some pixels. Where it changes on purpose, take the new
// file from pictures/.
void ExpectDrawn(const std::vector<Drawn>& drawn, const std::string& name,
    std::source_location test = std::source_location::current());

}
