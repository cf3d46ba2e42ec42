#pragma once

#include "base/serializer/Stream.h"

namespace Kesk::ErrorReportLib::Info {

// Where crash reports go and what they hold.
struct ErrorReportInfo {
    static constexpr auto TypeName = L"Info";
    std::wstring Url;
    uint32_t Port = 80;
    std::wstring ErrorReportPage, ErrorFileUploadPage, SymbolFile, DumpFile;
    std::wstring ZipFile = L"error.zip", CallStackFile = L"CrashCallStack.log";
    std::vector<std::wstring> Files;

    void Fields(auto& f) {
        f(L"Url", Url);
        f.Optional(L"Port", Port);
        f(L"ErrorReportPage", ErrorReportPage);
        f(L"ErrorFileUploadPage", ErrorFileUploadPage);
        f(L"SymbolFile", SymbolFile);
        f(L"DumpFile", DumpFile);
        f.Optional(L"ZipFile", ZipFile);
        f.Optional(L"CallStackFile", CallStackFile);
        f.Optional(L"Files", Files);
    }
};

// The error uploader's one argument: every field in turn, each with this mark behind it.
constexpr wchar_t FieldEnd = 8;

inline std::wstring MakeCommandLine(const ErrorReportInfo& info) {
    std::wstring line;
    for (const std::wstring& field : {info.Url, StringUtil::ToWString(info.Port), info.ErrorReportPage,
             info.ErrorFileUploadPage, info.SymbolFile, info.DumpFile, info.ZipFile, info.CallStackFile})
        line += field + FieldEnd;
    for (const std::wstring& file : info.Files) line += file + FieldEnd;
    return line;
}

}
