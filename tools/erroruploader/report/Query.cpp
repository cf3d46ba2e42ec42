/*
 * Cuts the command line and the server's answers into fields at FieldEnd, and builds the query
 * that identifies a crash. Input with too few fields gives an empty result instead of an
 * exception.
 */
#include "tools/erroruploader/report/Query.h"

#include "base/net/PercentEncode.h"

namespace Kesk::ErrorReportLib::Info {

static std::vector<std::wstring> SplitFields(const std::wstring& text) {
    std::vector<std::wstring> fields = StringUtil::Split(text, FieldEnd);
    // A FieldEnd closes the last field too, which leaves an empty one behind it: with | for
    // FieldEnd, "a|b|" gives just "a" and "b".
    if (fields.back().empty()) fields.pop_back();
    return fields;
}

std::optional<ErrorReportInfo> GetErrorReportInfo(const std::wstring& line) {
    std::vector<std::wstring> f = SplitFields(line);
    // The first eight fields are required and keep their order; whatever follows becomes the list
    // at the end.
    if (f.size() >= 8)
        return {{f[0], StringUtil::ToUInt(f[1]), f[2], f[3], f[4], f[5], f[6], f[7], {f.begin() + 8, f.end()}}};
    Log(Level::Data, L"error report command line problem, have not minimum paramater : %d", f.size());
    return {};
}

namespace Query {

using Net::Http::PercentEncode;

Reply ReadReplyFields(std::string_view body) {
    size_t first = body.find(char(FieldEnd));
    // What stands before the first FieldEnd is dropped: with | for it, "x|1|text|" gives "1" and
    // "text".
    return first == body.npos ? Reply() : SplitFields(StringUtil::ToWide(body.substr(first + 1)));
}

std::string MakeReportQuery(
    const std::wstring& symbolName, const std::wstring& symbolMD5, uint64_t errorCode, uint64_t errorAddress) {
    return "?symbolName=" + PercentEncode(symbolName) + "&symbolMD5=" + PercentEncode(symbolMD5) +
           "&errorCode=" + std::to_string(errorCode) + "&errorAddress=" + std::to_string(errorAddress);
}

bool IsFileUploadSuccess(const Reply& reply) {
    if (reply.empty()) return false;
    // Here 0 is the good answer, whereas IsFileRequested looks for 1.
    if (StringUtil::ToInt(reply[0]) == 0) return true;
    if (reply.size() > 1) Log(Level::Info, L"FileUploadFailed : %s", reply[1]);
    return false;
}

}
}
