#include "gui/lobby/ServerPopulationInfo.h"

#include "base/Find.h"
#include "base/Log.h"
#include "displaydata/DisplayDatabase.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

void ServerPopulationInfo::Update(float seconds) {
    elapsed += seconds;
    if (elapsed < GetPeriod()) return;
    elapsed = 0;
    ++periods;
    // An answer that takes a long period won't come any more.
    if (!waiting || GetPeriod() > 1) RequestInfo();
}

void ServerPopulationInfo::RequestInfo() {
    Log(Level::Info, L"ServerSelectWindow - RequestInfo()");
    waiting = true;
    pool.emplace();
    pool->Request(
        StringUtil::ToNarrow(MirvoBase::DisplayDatabase::Instance().ClientInfo.ServerPopulationAddress), *this);
}

void ServerPopulationInfo::HttpCompleted(Kesk::Net::Http::Response& response) {
    Log(Level::Info, L"ServerSelectWindow - HttpCompleted()");
    waiting = false;
    if (response.status != "HTTP/1.1 200 OK") return;
    std::wstring line = StringUtil::ToWide(response.body.substr(0, response.body.find('\n')));
    Log(Level::Trace, L"ServerSelectWindow - Buffer : %s", line);
    auto records = StringUtil::Split(line, L'\b');
    records.pop_back(); // what follows the last separator
    for (const std::wstring& record : records) {
        auto fields = StringUtil::Split(record, L'\v');
        if (fields.size() != 3) return Log(Level::Trace, L"ServerSelectWindow - Invalid Token found.");
        populations[StringUtil::ToInt(fields[1])] = std::max<int>(StringUtil::ToInt(fields[2]), Unknown);
    }
    updated();
    Log(Level::Info, L"ServerSelectWindow - Update completed.");
}

int ServerPopulationInfo::GetPopulation(int serverCode) const {
    const int* population = Find(populations, serverCode);
    return population ? *population : Unknown;
}

}
