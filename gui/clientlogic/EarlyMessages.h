#pragma once

#include "gui/clientlogic/Feature.h"

#include <deque>
#include <set>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// Messages that have overtaken what they are about. While a stage loads all wait here but those that the way into it
// needs, and one about somebody who hasn't come yet waits for him. So no handler asks who was told first.
class EarlyMessages : public Feature {
public:
    explicit EarlyMessages(StageState& state);

    void BeginStage() override;
    void SetLoading(bool on);

private:
    using Frame = std::span<const std::byte>;
    using Serials = std::vector<uint32_t>;

    struct Waiting {
        std::vector<std::byte> frame;
        Serials serials;
    };

    // What a message creates, or whom it is about. Name the field with the serial.
    template <class Message> void Creates(auto member);
    template <class Message> void IsAbout(auto... members);
    void Take(Frame frame);
    void Handle(Frame frame);
    void HandOn();
    bool HasHero() const;
    bool MustWait(uint16_t typeId, const Serials& serials) const;

    std::map<uint16_t, std::function<uint32_t(Frame)>> created; // by the message's type
    std::map<uint16_t, std::function<Serials(Frame)>> subjects;
    std::set<uint32_t> known; // who has come to this stage, also if he has left
    std::deque<Waiting> waiting;
    bool loading = false, hasStage = false;
    std::shared_ptr<void> gate;
};

}
