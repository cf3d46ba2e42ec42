/*
 * Turns Direct3D result codes into English sentences for messages. A fixed table pairs each known
 * code with its text, and one function searches it from the top. It keeps no state and needs no
 * device, so it can also be used when creating one has failed.
 */
#include "graphics/implementation/direct3d9/Device.h"

#include <algorithm>

namespace Kesk::Graphics {

// The code is held unsigned because failure codes have the top bit set, and values such as
// 0x8876086C would not fit a signed 32-bit number in a braced initializer.
struct ErrorRow {
    uint32_t result;
    const wchar_t* text;
};

// The search does not rely on the ascending order, but each code should stand here once: the first
// match wins and a second row would not be reached.
static constexpr ErrorRow Errors[] = {
    {0, L"No error occurred."},
    {0x0876086F,
        L"This is a success code. However, the autogeneration of mipmaps is not supported for this format. This means "
        L"that resource creation will succeed but the mipmap levels will not be automatically generated."},
    {0x80004005, L"An undetermined error occurred inside the Direct3D subsystem."},
    {0x8007000E, L"Direct3D could not allocate sufficient memory to complete the call."},
    {0x80070057, L"An invalid parameter was passed to the returning function."},
    {0x8876017C, L"Direct3D does not have enough display memory to perform the operation."},
    {0x88760818, L"The pixel format of the texture surface is not valid."},
    {0x88760819, L"The device does not support a specified texture-blending operation for color values."},
    {0x8876081A, L"The device does not support a specified texture-blending argument for color values."},
    {0x8876081B, L"The device does not support a specified texture-blending operation for the alpha channel."},
    {0x8876081C, L"The device does not support a specified texture-blending argument for the alpha channel."},
    {0x8876081D, L"The application is requesting more texture-filtering operations than the device supports."},
    {0x8876081E, L"The current texture filters cannot be used together."},
    {0x8876081F, L"The device does not support the specified texture factor value."},
    {0x88760821, L"The currently set render states cannot be used together."},
    {0x88760822, L"The device does not support the specified texture filter."},
    {0x88760826, L"The current textures cannot be used simultaneously."},
    {0x88760827, L"Internal driver error. Applications should generally shut down when receiving this error. For more "
                 L"information, see Driver Internal Errors."},
    {0x88760866, L"The requested item was not found."},
    {0x88760867, L"There is more data available than the specified buffer size can hold."},
    {0x88760868, L"The device has been lost but cannot be reset at this time. Therefore, rendering is not possible."},
    {0x88760869, L"The device has been lost but can be reset at this time."},
    {0x8876086A, L"This device does not support the queried technique."},
    {0x8876086B, L"The requested device type is not valid."},
    {0x8876086C, L"The method call is invalid. For example, a method's parameter may not be a valid pointer."},
};

// HRESULT is signed, so it is converted before comparing: -2005530520 becomes 0x88760868, the text
// for a lost device. A code that is not listed, even a success code such as 1, gets the fallback
// text. The result is not null and points to a literal, so callers must not free it.
const wchar_t* GetDirect3DErrorText(HRESULT result) {
    auto found = std::ranges::find(Errors, uint32_t(result), &ErrorRow::result);
    return found == std::end(Errors) ? L"unknown error, file not found propably" : found->text;
}

}
