#pragma once

#include "base/ErrorReportInfo.h"

#include <optional>

namespace Kesk::ErrorReportLib::Info {

// The reverse of MakeCommandLine; nothing when fields are missing.
std::optional<ErrorReportInfo> GetErrorReportInfo(const std::wstring& line);

namespace Query {

// A number, then a message.
using Reply = std::vector<std::wstring>;

// What stands behind each FieldEnd of a server's answer.
Reply ReadReplyFields(std::string_view body);

std::string MakeReportQuery(
    const std::wstring& symbolName, const std::wstring& symbolMD5, uint64_t errorCode, uint64_t errorAddress);

inline bool IsFileRequested(const Reply& reply) { return StringUtil::ToInt(reply.at(0)) == 1; }
inline std::wstring GetReplyMessage(const Reply& reply) { return reply.size() > 1 ? reply[1] : L""; }
bool IsFileUploadSuccess(const Reply& reply);

}
}
