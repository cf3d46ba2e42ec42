/*
 * Gives the player a present from the current weekday's list when he uses a calendar, and tells
 * his client which day it is. TellDay stores the date it sends, and Buy works by that stored date,
 * so the choice is checked against the same day the client was shown.
 */
#include "Info/Enchant/Enchant.h"
#include "net/protocol/stage/Connection.h"
#include "practice/stage/Topic.h"

namespace Kesk::Vorxen::Practice {

namespace {

// A calendar buys one of the weekday's presents, and bears that date until the day has passed.
class Presents : public Topic {
public:
    explicit Presents(Player& owner) : Topic(owner) {
        player.uses[L"DailyItem"] = [&](ItemSlot calendar, const auto&, const auto& arguments) {
            if (arguments.size() == 3) Buy(calendar, StringUtil::ToUInt(arguments[2]));
            else player.Refuse(Errors::ErrorCode(L"NotEnoughParameters"));
        };
    }

private:
    void Entered() override { TellDay(); }

    void Step(float seconds) override {
        constexpr float Pause = 1;
        // The date is compared about once a second, not on every step.
        if ((sinceLook += seconds) < Pause) return;
        sinceLook = 0;
        if (stage.realm.getToday() != today) TellDay();
    }

    void TellDay() {
        today = stage.realm.getToday();
        player.Send(FromServer::Dailyitem::ConnectedWeek{uint32_t(today.GetDayNumber() % 7), today});
    }

    void Buy(ItemSlot calendar, uint32_t chosen) {
        // The remainder picks one of seven lists: day number 10 gives list 3.
        const auto& presents = GetData().dailyItems.at(today.GetDayNumber() % 7);
        auto present = std::ranges::find(presents, chosen, &Info::DailyItemInfo::ItemHash);
        if (present == presents.end() || !Database::Enchant::IsExpired(today, calendar.Instance))
            return player.Refuse(Errors::ErrorCode(L"UnableToUseItem"));
        // Full bags end the purchase before the calendar is stamped, so it can still be used that
        // day.
        if (!player.Give(chosen, present->SlotCount)) return player.Refuse(Errors::ErrorCode(L"InventoryFull"));
        // calendar is a copy, so the new stamp reaches the bags only through the Give below.
        calendar.Instance = StampCalendar(today);
        player.Give(calendar);
    }

    DateTime::Date today; // as the client was told
    float sinceLook = 0;
};

}

void AddPresents(Player& player) { player.Add<Presents>(); }

}
