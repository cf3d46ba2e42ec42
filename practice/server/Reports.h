#pragma once

#include <set>
#include <string>

namespace Kesk::Vorxen::Practice {

// Takes crash reports. Each function gives the body of the answer to a whole request.
class Reports {
public:
    // Asks for the files of a crash that it hasn't heard of.
    std::string Report(std::string_view request);

    // Keeps the archive in the working directory.
    std::string Upload(std::string_view request);

private:
    std::set<std::string> crashes;
};

}
