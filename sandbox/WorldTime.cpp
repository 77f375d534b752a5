#include "sandbox/WorldTime.h"

#include "engine/core/Calendar.h"
#include "sandbox/Command.h"
#include "sandbox/Sandbox.h"
#include "sandbox/Settings.h"

// Two settings, both in seconds: "date" is how far the world is ahead of this machine, "phone-clock" how far the phone is ahead of the
// world.

namespace Sandbox
{

using namespace Engine;

namespace
{

/// Brings the settings into the calendar of a running game.
class DateKeeper : public Object
{
public:
    /// Of the "date" setting, what the calendar has let go by.
    static inline std::atomic<int64_t> secondsPassed = 0;

    DateKeeper()
    {
        Shift();
        Settings::OnChanged.Add(*this, &DateKeeper::OnSettingChanged);
    }
    ~DateKeeper() override
    {
        Calendar::SetShift(Calendar::Shift() - shift);
        secondsPassed = 0;
    }

private:
    /// A later date is time that goes by, as it does in the background, so the game's trusted time moves with it.
    void OnSettingChanged(std::string)
    {
        const int64_t before = std::exchange(date, Settings::GetNumber("date"));
        if (date > before)
        {
            Calendar::Pass(TimeSpan::FromSeconds(double(date - before)));
            secondsPassed += date - before;
        }
        Shift();
    }

    void Shift()
    {
        const TimeSpan before =
            std::exchange(shift, TimeSpan::FromSeconds(double(date - secondsPassed + Settings::GetNumber("phone-clock"))));
        if (shift != before) Calendar::SetShift(Calendar::Shift() + shift - before);
    }

    int64_t date = Settings::GetNumber("date");
    TimeSpan shift;
};

Ref<DateKeeper> dateKeeper;
const Part datePart([] { dateKeeper = New<DateKeeper>(); }, [] { dateKeeper = nullptr; }, -90);

/// "2027-01-01", "2027-01-01T09:30:00" in universal time, or "+3d", "-2h", "+10m", "+30s" from the given moment.
DateTime ReadMoment(const std::string& word, DateTime from)
{
    static const std::map<char, double> units{{'d', 86400}, {'h', 3600}, {'m', 60}, {'s', 1}};
    std::optional<DateTime> moment;
    if ((word.starts_with('+') || word.starts_with('-')) && units.contains(word.back()))
    {
        const double seconds = Command::Number(word.substr(0, word.size() - 1)) * units.at(word.back());
        if (std::abs(seconds) < 1e10) moment = from.AddSeconds(seconds);
    }
    else if ((moment = DateTime::Parse(word)) && moment->GetKind() == DateTime::Kind::Local) moment = moment->ToUniversalTime();
    if (!moment || moment->Year() < 2000 || moment->Year() > 2200)
        throw std::invalid_argument(fmt::format("\"{}\" is no date from 2000 to 2200; try 2027-01-01, 2027-01-01T09:30:00 or +3d", word));
    return *moment;
}

std::string MoveClock(std::string_view setting, const std::string& word, DateTime (*clock)())
{
    const DateTime from = clock();
    const int64_t seconds =
        word == "now" ? 0 : Settings::GetNumber(setting) + int64_t(std::ceil((ReadMoment(word, from) - from).TotalSeconds()));
    Settings::Set(setting, seconds == 0 ? "" : std::to_string(seconds));
    return clock().ToString("yyyy-MM-dd HH:mm:ss") + " UTC";
}

DateTime PhoneTime() { return WorldTime().AddSeconds(double(Settings::GetNumber("phone-clock"))); }

const Command dateCommand("date", "WHEN", "sets the date of servers and phone: 2027-01-01, +3d, +2h, now",
                          [](const Words& words) { return "it is " + MoveClock("date", words[0], WorldTime); });

const Command phoneClockCommand("phone-clock", "WHEN", "sets the phone's clock alone, as a player who cheats does",
                                [](const Words& words) { return "the phone shows " + MoveClock("phone-clock", words[0], PhoneTime); });

}

DateTime WorldTime() { return Calendar::TrueUtcNow().AddSeconds(double(Settings::GetNumber("date") - DateKeeper::secondsPassed)); }

}
