#pragma once

#include "gui/clientlogic/Feature.h"

#include <array>
#include <deque>
#include <set>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// Keeps messages that come before what they are about. While a stage loads, that is all but those that loading needs;
// later, one about an object that hasn't come waits some seconds for it, and an end for its beginning. So no handler
// asks which was told first.
class EarlyMessages : public Feature {
public:
    explicit EarlyMessages(StageState& state);

    void BeginStage() override;
    void Update(float seconds) override;
    void SetLoading(bool on);

    // For a message that ends, takes or moves something: `isThere` tells whether that is there. If not, the message
    // waits for a second and is then handled anyway, or is dropped if the same one has just been handled.
    template <class Message> void Follows(auto isThere) {
        causes[Kesk::Net::TypeId<Message>] = [=](Frame frame) {
            return isThere(Kesk::Net::StreamReader(frame).Read<Message>());
        };
    }

private:
    using Frame = std::span<const std::byte>;
    using Serials = std::array<uint32_t, 2>; // 0 for nobody

    struct Waiting {
        std::vector<std::byte> frame;
        Serials serials;
        float patience;   // seconds that it still waits for its cause
        float missed = 0; // seconds that it has waited for whom it is about
    };

    struct Done {
        std::vector<std::byte> frame;
        float age = 0;
    };

    // The field with the serial of what a message creates, or of whom it is about.
    template <class Message> void Creates(auto member);
    template <class Message> void IsAbout(auto... members);
    void Take(Frame frame);
    void Handle(Frame frame);
    void HandOn();
    bool IsSubjectHere(uint16_t typeId, const Serials& serials) const;
    bool HasCause(Frame frame) const;
    bool IsRepeat(Frame frame) const;
    bool MustWait(Frame frame, const Serials& serials, float patience) const;

    std::map<uint16_t, std::function<uint32_t(Frame)>> created; // by the message's type
    std::map<uint16_t, std::function<Serials(Frame)>> subjects;
    std::map<uint16_t, std::function<bool(Frame)>> causes;
    std::map<uint16_t, Done> done; // the last one of each type that has a cause
    std::set<uint32_t> known;      // serials of all who came to this stage, also of those who left it
    std::deque<Waiting> waiting;
    bool loading = false, hasStage = false;
    std::shared_ptr<void> gate;
};

}
