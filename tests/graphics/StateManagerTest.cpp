/*
 * Checks which state calls get through a StateManager to the device behind it. Recorder takes the
 * device's place and lists the render and sampler states it is sent. The fixture first sets a
 * reference of two render states; Draw then plays one pass, from NextStamp through the requests to
 * Commit, and returns what was sent. The lists are compared whole, so the order of the calls
 * counts as well as their values.
 */
#include "graphics/implementation/direct3d9/StateManager.h"

#include <bit>
#include <gtest/gtest.h>

namespace Kesk::Graphics {

namespace {

// Both kinds of state go into one list and the sampler's number is dropped, so an entry tells only
// the state's number and its value.
struct Recorder : ReferenceCounted, ID3DXEffectStateManager {
    using Call = std::pair<int, uint32_t>;
    std::vector<Call> calls;

    void SetRenderState(D3DRENDERSTATETYPE state, uint32_t value) override { calls.emplace_back(state, value); }
    void SetSamplerState(int, D3DSAMPLERSTATETYPE state, uint32_t value) override { calls.emplace_back(state, value); }
    void SetTextureStageState(int, D3DTEXTURESTAGESTATETYPE, uint32_t) override {}
    void SetTexture(int, IDirect3DTexture9*) override {}
    void SetVertexShader(IDirect3DShader9*) override {}
    void SetPixelShader(IDirect3DShader9*) override {}

    // Leaves an empty list behind, so the next Take returns only what was sent since this one.
    std::vector<Call> Take() { return std::exchange(calls, {}); }
};

}

class StateManagerTest : public testing::Test {
protected:
    using Calls = std::vector<Recorder::Call>;

    StateManagerTest() {
        states.BeginReferenceSet();
        states.SetRenderState(D3DRS_ALPHABLENDENABLE, 0);
        states.SetRenderState(D3DRS_CULLMODE, D3DCULL_CW);
        states.EndReferenceSet();
        // The reference is sent as it is set. Taking it here also empties the recorder, so a test
        // starts with no calls.
        EXPECT_EQ(device->Take(), (Calls{{D3DRS_ALPHABLENDENABLE, 0}, {D3DRS_CULLMODE, D3DCULL_CW}}));
    }

    // What a pass that asks for these states sends.
    Calls Draw(const Calls& requests) {
        states.NextStamp();
        for (auto [state, value] : requests) states.SetRenderState(D3DRENDERSTATETYPE(state), value);
        states.Commit();
        return device->Take();
    }

    // Must stay above states, which is built from it: members are initialised in the order of
    // their declaration.
    com_ptr<Recorder> device = MakeCounted<Recorder>();
    StateManager states{device};
};

TEST_F(StateManagerTest, SendsOnlyWhatChanges) {
    // Two requests for one state in a pass send only the last value, 2. A pass that doesn't ask
    // for the state puts it back to the reference's 0, once.
    EXPECT_EQ(Draw({{D3DRS_ALPHABLENDENABLE, 1}, {D3DRS_ALPHABLENDENABLE, 2}}), (Calls{{D3DRS_ALPHABLENDENABLE, 2}}));
    EXPECT_EQ(Draw({{D3DRS_ALPHABLENDENABLE, 2}}), Calls());
    EXPECT_EQ(Draw({}), (Calls{{D3DRS_ALPHABLENDENABLE, 0}})) << "back to the reference";
    EXPECT_EQ(Draw({}), Calls());
}

TEST_F(StateManagerTest, KnowsWhatTheDeviceHas) {
    EXPECT_EQ(Draw({{D3DRS_ZENABLE, 1}}), (Calls{{D3DRS_ZENABLE, 1}})) << "asked for the first time";
    EXPECT_EQ(Draw({{D3DRS_ZENABLE, 1}}), Calls());
    states.ReferenceSetApply();
    // Throws away what the reset itself sends, so the next list holds the pass alone.
    device->Take();
    EXPECT_EQ(Draw({{D3DRS_ZENABLE, 1}}), (Calls{{D3DRS_ZENABLE, 1}})) << "a reset has forgotten it";
}

TEST_F(StateManagerTest, SwapsTheSidesThatAreCulled) {
    states.SetCullInversion(true);
    // The reference's CW goes out again as CCW at once, without a pass. Later requests are swapped
    // as they come, while NONE has no other side and stays.
    EXPECT_EQ(device->Take(), (Calls{{D3DRS_CULLMODE, D3DCULL_CCW}}));
    EXPECT_EQ(Draw({{D3DRS_CULLMODE, D3DCULL_CCW}}), (Calls{{D3DRS_CULLMODE, D3DCULL_CW}}));
    EXPECT_EQ(Draw({{D3DRS_CULLMODE, D3DCULL_NONE}}), (Calls{{D3DRS_CULLMODE, D3DCULL_NONE}}));
}

TEST_F(StateManagerTest, LimitsFiltersAndKnowsTheGlobalBias) {
    states.SetMipMapFilteringLimit(D3DTEXF_POINT);
    states.SetMipMapLodBias(0.4f);
    states.NextStamp();
    states.SetSamplerState(0, D3DSAMP_MIPFILTER, D3DTEXF_LINEAR);
    // Sampler states travel as 32-bit words, so a bias is passed as the bits of its float. The 99
    // asked for gives way to the global 0.4.
    states.SetSamplerState(0, D3DSAMP_MIPMAPLODBIAS, std::bit_cast<uint32_t>(99.f));
    states.Commit();
    EXPECT_EQ(device->Take(),
        (Calls{{D3DSAMP_MIPFILTER, D3DTEXF_POINT}, {D3DSAMP_MIPMAPLODBIAS, std::bit_cast<uint32_t>(0.4f)}}));
}

}
