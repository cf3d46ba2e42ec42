#pragma once

#include <functional>
#include <map>
#include <span>
#include <string>
#include <vector>

namespace Kesk::Vorxen::Framework {

// Lets text commands reach live objects: "layersystem1.show stage;layersystem1.hide lobby".
class VorxenScript {
public:
    struct Command {
        size_t argumentCount;
        std::function<void(std::span<const std::wstring> arguments)> run;
    };
    using Commands = std::map<std::wstring, Command>;

    static VorxenScript& Instance();

    // The commands stay valid until the owner unregisters; a name that is taken changes its owner.
    void Register(const std::wstring& name, const void* owner, Commands commands);
    void Unregister(const void* owner);

    void List() const;
    void Help(const std::wstring& name) const;

    // Runs each statement of a line, at once or with the next Update (unused by the game).
    void ExecuteLine(const std::wstring& line);
    void QueueLine(const std::wstring& line) { queue.push_back(line); }
    void Update();

private:
    struct Object {
        const void* owner;
        Commands commands;
    };

    void Execute(const std::wstring& statement);

    std::map<std::wstring, Object> objects;
    std::vector<std::wstring> queue;
};

}
