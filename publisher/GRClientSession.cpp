/*
 * Turns calls by name into records for the publisher's service and back, one at a time under a
 * lock. A failed call yields the preset reply, so callers check the result instead of catching
 * RecordError.
 */
#include "publisher/GRClientSession.h"

#include "publisher/Schema.h"

namespace Kesk::Vorxen::GarnoManager {

Record GRClientSession::CallGRFunc(std::string_view function, std::vector<Value> fields, uint32_t serial) {
    Record request(function), reply(std::string(function) + "Reply");
    request["result"] = serial;
    // The serial travels in the result field, so the arguments start one further: fields[0] goes
    // to values[1].
    for (size_t i = 0; i < fields.size(); ++i) request.values.at(i + 1) = std::move(fields[i]);
    try {
        std::string buffer;
        std::lock_guard guard(lock);
        if (service.CallGRFunc(request.schema->code, ToBuffer(request), buffer))
            reply = FromBuffer(*reply.schema, buffer);
    } catch (const RecordError& error) {
        Log(Level::Warning, L"[Garno] %s: %s", StringUtil::FromUtf8(function), error.What());
    }
    return reply;
}

void GRClientSession::GetMyInfo() {
    Record reply = CallGRFunc("GetMyInfo");
    // A failed call leaves the user as it was.
    if (reply["result"].number) user = reply["user"].records.front();
}

void GRClientSession::Clear() {
    user = Record("UserInfo");
    guildOnlineInfos.clear();
}

std::wstring CutText(std::wstring text, size_t bytes) {
    // A first rough cut, to spare conversions; the loop then drops units whose narrow form takes
    // more than one byte.
    if (text.size() > bytes) text.resize(bytes);
    while (StringUtil::ToNarrow(text).size() > bytes) text.pop_back();
    return text;
}

}
