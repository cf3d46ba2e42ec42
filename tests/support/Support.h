#pragma once

#include "base/Log.h"

#include <filesystem>
#include <map>
#include <mutex>
#include <string>
#include <vector>

namespace Kesk::Tests {

// An empty folder of its own, which is the working directory while the object lives.
class TemporaryFolder {
public:
    TemporaryFolder();
    ~TemporaryFolder();

    const std::filesystem::path path;

private:
    std::filesystem::path former;
};

void WriteFile(const std::filesystem::path& path, std::string_view bytes);
std::string ReadFile(const std::filesystem::path& path);

// A program of shell commands.
void WriteScript(const std::filesystem::path& path, const std::string& commands);

// The bytes of a file that another program is about to put there.
std::string AwaitFile(const std::filesystem::path& path);

// For messages of tests: a line for each text.
std::string Join(const std::vector<std::wstring>& texts);

// Collects the log lines that are written while the object lives.
class LogLines {
public:
    LogLines();
    ~LogLines();

    int Count(std::wstring_view text) const;

private:
    mutable std::mutex lock;
    std::vector<std::wstring> lines;
};

// The folder of the sources, for tests that read shipped data.
std::filesystem::path SourceFolder();

// What matches a regular expression in the sources and the data, each match with a file that holds it.
std::map<std::string, std::string> FindInSources(const std::string& pattern);

// Where tests leave pictures for people to look at.
std::filesystem::path PictureFolder();

}
