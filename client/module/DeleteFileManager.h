#pragma once

namespace Kesk::Vorxen::Mirvo {

// Removes loose data files of older versions, which would hide the shipped ones. It works only in a folder that holds
// "SystemConfig.xml", and never follows a link.
struct DeleteFileManager {
    static void Run();
};

}
