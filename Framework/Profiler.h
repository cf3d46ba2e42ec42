#pragma once

#include <fstream>
#include <memory>
#include <vector>

namespace Kesk::Vorxen::Mirvo::Profile {

// Writes frame rate and memory use into text files every few seconds, when the settings ask for it.
class Profiler {
public:
    using Writer = std::shared_ptr<std::ostream>;

    static Profiler& Instance();

    void Initialize();
    void Close();

    // The file gets the columns' names at once.
    void AddWriter(Writer writer);
    void Update(float seconds);

private:
    bool enabled = false;
    float tick = 10, timer = 10;
    int frames = 0;
    float meanRate = 0;
    std::vector<Writer> writers;
};

// UTF-16 text as the game's log files hold it.
void WriteUtf16(std::ostream& to, std::wstring_view text);

}
