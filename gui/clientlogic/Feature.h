#pragma once

#include "base/Signal.h"
#include "net/protocol/Bindings.h"

namespace Kesk::Vorxen::Net::Protocol::Stage::FromServer {}
namespace Kesk::Vorxen::Net::Protocol::Stage::ToServer {}

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

namespace FromServer = Net::Protocol::Stage::FromServer;
namespace ToServer = Net::Protocol::Stage::ToServer;

struct StageState;

// A part of the state or of the GUI. What it receives and hears ends with it.
class Feature {
public:
    virtual ~Feature() = default;

    // Parts of the state forget the last stage here; `state.place` is the new one already.
    virtual void BeginStage() {}
    virtual void Update(float /*seconds*/) {}

protected:
    explicit Feature(StageState& state);

    template <class Message> void Receive(auto handler) { bindings.On<Message>(std::move(handler)); }
    void Hear(auto& signal, auto listener) { heard.push_back(signal.Connect(std::move(listener))); }
    void WhenFree(std::function<void()> act); // see StageLink

    StageState& state;

private:
    Kesk::Net::Bindings bindings;
    std::vector<std::shared_ptr<void>> heard;
    const std::shared_ptr<void> alive = std::make_shared<char>();
};

// Owns features, updates them in their order and destroys them in reverse.
class FeatureList {
public:
    FeatureList() = default;
    ~FeatureList() { Clear(); }

    template <class T> T& Add(auto&&... arguments) {
        auto feature = std::make_unique<T>(std::forward<decltype(arguments)>(arguments)...);
        T& added = *feature;
        features.push_back(std::move(feature));
        return added;
    }

    void BeginStage();
    void Update(float seconds);
    void Clear();

private:
    std::vector<std::unique_ptr<Feature>> features;
};

}
