#include "Info/Enchant/Enchant.h"
#include "practice/stage/Topic.h"

namespace Kesk::Vorxen::Practice {

// A calendar buys one of the weekday's presents, and bears that date until the day has passed.
void AddPresents(Player& player) {
    player.uses[L"DailyItem"] = [&player](ItemSlot calendar, const auto&, const std::vector<std::wstring>& arguments) {
        DateTime::Date today = DateTime::Now().date;
        const auto& presents = GetData().dailyItems.at(today.GetDayNumber() % 7);
        uint32_t chosen = arguments.size() == 3 ? StringUtil::ToUInt(arguments[2]) : 0;
        auto present = std::ranges::find(presents, chosen, &Info::DailyItemInfo::ItemHash);
        if (present == presents.end() || !Database::Enchant::IsExpired(today, calendar.Instance))
            return player.Refuse(Errors::ErrorCode(L"UnableToUseItem"));
        if (!player.Give(chosen, present->SlotCount)) return player.Refuse(Errors::ErrorCode(L"InventoryFull"));
        calendar.Instance = StampCalendar(today);
        player.Give(calendar);
    };
}

}
