#pragma once

#include "Framework/ILayer.h"

#include <map>
#include <memory>
#include <vector>

namespace Kesk::Vorxen::Framework {

// Owns the layers and knows which are visible. The script registry knows it by its name, with the commands "create",
// "show", "hide", "remove" and "delete".
class LayerSystem {
public:
    LayerSystem(const std::wstring& name, System& system);
    ~LayerSystem();
    LayerSystem(const LayerSystem&) = delete;

    // Runs the script lines among the frame's input, then updates the visible layers, the one shown last first.
    void Update(float seconds);

    // Draws the visible layers, the one shown first first.
    void Render();

    // From the factory; nothing happens when the name is taken.
    void Create(const std::wstring& type, const std::wstring& name);
    void Add(std::unique_ptr<ILayer> layer);
    void Delete(const std::wstring& name);

    // Null, with a log line, when there is none.
    ILayer* GetLayer(const std::wstring& name) const;

    // The one shown last, or null. Unused by the game.
    ILayer* GetTopLayer() const { return visible.empty() ? nullptr : visible.back(); }

    // As the layer itself wants it; else it is put on top of the visible ones, or taken off.
    void Show(const std::wstring& name);
    void Hide(const std::wstring& name);

    // Takes the layer off the visible ones without asking it.
    void Remove(const std::wstring& name);

private:
    void HideLayer(ILayer& layer);

    System& system;
    std::map<std::wstring, std::unique_ptr<ILayer>> layers;
    std::vector<ILayer*> visible;
};

}
