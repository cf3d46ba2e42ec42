#include "base/Process.h"

#include "base/fileio/FileIO.h"

#include <cerrno>
#include <csignal>
#include <fcntl.h>
#include <filesystem>
#include <spawn.h>
#include <sys/file.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

namespace Kesk {

std::string FindProgram(const std::wstring& program) {
    std::error_code failed;
    std::filesystem::path running = std::filesystem::read_symlink("/proc/self/exe", failed);
    std::wstring beside = StringUtil::FromUtf8(running.parent_path().string()) + L"/";
    std::wstring stem = program;
    if (StringUtil::ToLower(program).ends_with(L".exe")) stem.resize(stem.size() - 4);
    for (const std::wstring& folder : {std::wstring(), beside})
        for (const std::wstring& name : {program, stem, stem + L".exe"}) {
            std::string file = FileIO::ResolvePath(folder + name);
            if (access(file.c_str(), X_OK) == 0 && std::filesystem::is_regular_file(file, failed)) return file;
        }
    return {};
}

int StartCommand(char* const* command) {
    posix_spawnattr_t attributes;
    sigset_t none;
    sigemptyset(&none);
    posix_spawnattr_init(&attributes);
    posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETSIGMASK);
    posix_spawnattr_setsigmask(&attributes, &none);
    pid_t process = -1;
    errno = posix_spawn(&process, command[0], nullptr, &attributes, command, environ);
    return errno ? -1 : process;
}

bool StartProgram(const std::wstring& program, std::vector<std::string> arguments) {
    arguments.insert(arguments.begin(), FindProgram(program));
    std::vector<char*> command;
    for (std::string& argument : arguments) command.push_back(argument.data());
    command.push_back(nullptr);
    int process = StartCommand(command.data());
    if (process < 0) return false;
    std::thread([process] { waitpid(process, nullptr, 0); }).detach();
    return true;
}

SingleInstance::SingleInstance(const std::string& name) {
    std::error_code failed;
    auto path = std::filesystem::temp_directory_path(failed) / (name + "-" + std::to_string(getuid()) + ".lock");
    handle = open(path.c_str(), O_RDWR | O_CREAT | O_NOFOLLOW | O_CLOEXEC, 0600);
    // Where no lock file can be made, nobody is kept out.
    first = flock(handle, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
}

SingleInstance::~SingleInstance() {
    if (handle >= 0) close(handle);
}

}
