/*
 * Takes what it needs from the text of whole HTTP requests: an error code that is remembered, or
 * an archive from a form that is written to a file. Both functions cut out their piece with
 * Between and answer with a digit between two \b, followed by a message where there is one.
 */
#include "practice/server/Reports.h"

#include "base/fileio/UserFile.h"

namespace Kesk::Vorxen::Practice {

// Empty when one of the two is missing.
static std::string_view Between(std::string_view text, std::string_view before, std::string_view behind) {
    // begin is moved behind the opening text within the second search, so the piece excludes both
    // marks.
    size_t begin = text.find(before), end = begin == text.npos ? begin : text.find(behind, begin += before.size());
    return end == text.npos ? "" : text.substr(begin, end - begin);
}

std::string Reports::Report(std::string_view request) {
    bool isNew = crashes.emplace(Between(request, "errorCode=", " ")).second;
    return isNew ? "\b1\bThis crash is new to us. Thank you for its files." : "\b0\bWe know this crash already.";
}

std::string Reports::Upload(std::string_view request) {
    // The line break before the boundary belongs to the mark, so it doesn't end up in the archive.
    const std::string boundary = "\r\n--" + std::string(Between(request, "boundary=", "\r\n"));
    // Without the field, find gives npos; min turns that into an empty text, where substr would
    // throw.
    std::string_view archive =
        Between(request.substr(std::min(request.find("name=\"File1\""), request.size())), "\r\n\r\n", boundary);
    if (archive.empty()) return "\b1\bThere is no file.";
    int number = 1;
    while (FileIO::Exists(Format(L"report-%d.zip", number))) ++number;
    try {
        FileIO::SaveUserFile(Format(L"report-%d.zip", number), archive);
    } catch (const Exception&) { return "\b2\bThe file can't be kept."; }
    return "\b0\b";
}

}
