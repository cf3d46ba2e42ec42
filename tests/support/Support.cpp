/*
 * Gives tests a scratch working directory, files and scripts, the lines of the logger, and
 * searches of the source tree. A TemporaryFolder moves the whole process into its directory, so
 * relative paths given to WriteFile, ReadFile or AwaitFile lead there while it lives. LogLines
 * holds the logger's observer for as long as it lives.
 */
#include "tests/support/Support.h"

#include <algorithm>
#include <cstdlib>
#include <fstream>
#include <regex>
#include <set>
#include <sstream>
#include <thread>

namespace Kesk::Tests {

static std::filesystem::path MakeFolder() {
    // mkdtemp replaces the six X in this very buffer, so the name returned is that of the folder
    // it made.
    std::string name = (std::filesystem::temp_directory_path() / "mirvo-XXXXXX").string();
    if (!mkdtemp(name.data())) throw std::runtime_error("no temporary folder");
    return name;
}

TemporaryFolder::TemporaryFolder() : path(MakeFolder()), former(std::filesystem::current_path()) {
    std::filesystem::current_path(path);
}

TemporaryFolder::~TemporaryFolder() {
    // A destructor must not throw, so errors are dropped. The process leaves the folder before it
    // is removed.
    std::error_code ignored;
    std::filesystem::current_path(former, ignored);
    std::filesystem::remove_all(path, ignored);
}

void WriteFile(const std::filesystem::path& path, std::string_view bytes) {
    if (path.has_parent_path()) std::filesystem::create_directories(path.parent_path());
    std::ofstream(path, std::ios::binary) << bytes;
}

std::string ReadFile(const std::filesystem::path& path) {
    std::stringstream bytes;
    // A file that can't be opened adds nothing to the stream, so the result is an empty string and
    // no exception.
    bytes << std::ifstream(path, std::ios::binary).rdbuf();
    return bytes.str();
}

void WriteScript(const std::filesystem::path& path, const std::string& commands) {
    WriteFile(path, "#!/bin/sh\n" + commands);
    std::filesystem::permissions(path, std::filesystem::perms::owner_all);
}

std::string AwaitFile(const std::filesystem::path& path) {
    // At most 1000 waits of 10 ms, so ten seconds; if the file is still absent, the result is
    // empty.
    for (int i = 0; i < 1000 && !std::filesystem::exists(path); ++i)
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    return ReadFile(path);
}

std::string Join(const std::vector<std::wstring>& texts) {
    std::string lines;
    for (const std::wstring& text : texts) lines += StringUtil::ToUtf8(text) + "\n";
    return lines;
}

LogLines::LogLines() {
    Debugging::LoggerInstance().SetObserver([this](Level, std::wstring_view text) {
        std::lock_guard guard(lock);
        lines.emplace_back(text);
    });
}

// The observer holds a pointer to this object, so it has to go first.
LogLines::~LogLines() { Debugging::LoggerInstance().SetObserver({}); }

int LogLines::Count(std::wstring_view text) const {
    std::lock_guard guard(lock);
    return int(std::ranges::count_if(lines, [&](const std::wstring& line) { return line.find(text) != line.npos; }));
}

std::filesystem::path SourceFolder() { return SOURCE_FOLDER; }

std::map<std::string, std::string> FindInSources(const std::string& pattern) {
    static const std::set<std::string> kinds = {".cpp", ".h", ".xml", ".layout", ".looknfeel"};
    const std::regex wanted(pattern);
    std::map<std::string, std::string> matches;
    std::filesystem::recursive_directory_iterator entry(SourceFolder());
    for (; entry != std::filesystem::recursive_directory_iterator(); ++entry) {
        std::string name = entry->path().filename().string();
        if (name.starts_with(".") || name == "tests" || name == "build" || name == "run")
            entry.disable_recursion_pending();
        else if (kinds.contains(entry->path().extension().string())) {
            std::string text = ReadFile(entry->path());
            // The iterator refers to the text, which must outlive the loop. emplace keeps the
            // first file in which a match turned up.
            for (std::sregex_iterator found(text.begin(), text.end(), wanted), end; found != end; ++found)
                matches.emplace(found->str(), entry->path().lexically_relative(SourceFolder()).string());
        }
    }
    return matches;
}

std::filesystem::path PictureFolder() {
    std::filesystem::create_directories(PICTURE_FOLDER);
    return PICTURE_FOLDER;
}

}
