#pragma once

#include <string>
#include <vector>

namespace Kesk {

// The program's file, looked for in the working directory and then beside the running program, with or without
// ".exe"; empty when there is none.
std::string FindProgram(const std::wstring& program);

// Starts a program and doesn't wait for it. No shell is involved, and the arguments' bytes arrive unchanged.
bool StartProgram(const std::wstring& program, std::vector<std::string> arguments = {});

// Starts a command that is ready, a file and its arguments ended by a null, and gives the process or -1 with errno.
// Allocates nothing, so it works after a fault.
int StartCommand(char* const* command);

// Holds a name that one process at a time can have; the system frees it when the process ends, however it ends.
class SingleInstance {
public:
    explicit SingleInstance(const std::string& name);
    SingleInstance(const SingleInstance&) = delete;
    ~SingleInstance();

    // False when another process has the name.
    bool IsFirst() const { return first; }

private:
    int handle;
    bool first;
};

}
