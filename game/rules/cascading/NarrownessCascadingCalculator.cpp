/*
 * Turns the moves left and the share of the missions left into a rate, by a table that each kind
 * of calculator names for itself. The measuring starts with OnGameStart, and until then the
 * default rate holds. The rate found is kept until a move or a destroyed entity makes it stale.
 * The calculators for special occasions share all this and add a condition of their own, drawn
 * from the player's standing, a stored date or the last purchase.
 */
#include "game/rules/cascading/NarrownessCascadingCalculator.h"

#include "foundation/utility/PlayerPrefs.h"
#include "game/app/Director.h"
#include "game/app/TimeGetters.h"
#include "game/data/CheatData.h"
#include "game/data/EventStanding.h"
#include "game/data/Purchases.h"
#include "game/levels/CurrentGameData.h"
#include "game/rules/cascading/CascadingData.h"
#include "game/rules/cascading/NarrownessCalculator.h"
#include "platform/ads/ContinueVideoGuide.h"

namespace Custom
{

/// The last element of an ascending list whose threshold the value reaches, or null.
template <class T, class Threshold> static const T* LastReached(const std::vector<T>& rows, Threshold threshold, float value)
{
    // Looks for the first row beyond the value and steps back one, which is right just for
    // ascending rows. With thresholds 0, 30 and 60, a value of 45 gives the row of 30, and 60
    // gives its own. An empty list, or a value below the first row, gives null.
    const auto next = std::ranges::find_if(rows, [&](const T& row) { return float(row.*threshold) > value; });
    return next == rows.begin() ? nullptr : &*std::prev(next);
}

static int RateOf(const CascadingByNarrownessData& data, int remainMove, float remainMissionRate)
{
    const auto* row = LastReached(data.data, &CascadingRateByNarrowness::minRemainMissionRate, remainMissionRate);
    // The moves are looked up in the chosen row alone. If they reach no entry there, the default
    // holds and no lower row is tried.
    const auto* entry =
        row ? LastReached(row->rateByRemainMove, &CascadingRateByRemainMoveOnNarrowness::minMove, float(remainMove)) : nullptr;
    return entry ? entry->cascadingRate : data.defaultCascadingRate;
}

int CascadingRateOnContinue(const std::vector<int>& dataOnContinue, int continueCount, int defaultCascadingRate)
{
    if (dataOnContinue.empty()) return defaultCascadingRate;
    // With {50, 70}, the first continue gives 50, the second and all later ones 70. A count below
    // 1 is read as the first.
    return dataOnContinue[std::min(size_t(std::max(continueCount - 1, 0)), dataOnContinue.size() - 1)];
}

NarrownessCascadingCalculator::NarrownessCascadingCalculator() = default;
NarrownessCascadingCalculator::~NarrownessCascadingCalculator() = default;

const CascadingByNarrownessData& NarrownessCascadingCalculator::Data() const
{
    [[clang::no_destroy]] static std::map<std::string, CascadingByNarrownessData> dataContainers;
    const std::string name = DataName();
    const auto known = dataContainers.find(name);
    // Each table is loaded at its first use and then shared by all calculators with that name. The
    // reference stays good when others are added, since a map does not move its elements.
    return known != dataContainers.end() ? known->second : dataContainers[name] = CascadingByNarrownessData::LoadText(name);
}

void NarrownessCascadingCalculator::OnGameStart(IPlayGameController& controller)
{
    // Made anew for each level, because the calculator takes the board of this moment as its 100
    // percent.
    narrownessCalculator = New<NarrownessCalculator>(controller);
    cachedNarrowness = -1;
}

int NarrownessCascadingCalculator::CalculateCascadingRate(IPlayGameController& controller)
{
    const CascadingByNarrownessData& data = Data();
    if (CurrentGameData::LevelIndex() < data.calculatorMinLevel || !narrownessCalculator) return data.defaultCascadingRate;
    // Comes before the kept rate and the limit of moves, so after a continue neither has a say.
    if (const int continueCount = Q7NPlatform::Promotion::Guidelines::ContinueVideoGuide::OffersWithoutVideoOnThisPlay();
        continueCount >= 1)
        return CascadingRateOnContinue(data.dataOnContinue, continueCount, data.defaultCascadingRate);
    // Just a rate above 0 counts as kept; -1 marks that there is none, and a rate of 0 is worked
    // out again.
    if (cachedNarrowness > 0) return cachedNarrowness;
    // The limit itself still belongs to the table: with 15, the table counts from 15 moves left
    // downwards, and 16 give the default.
    if (controller.IsMissionCompleted() || controller.AllowedMove() > data.cascadingEnableTurn) return data.defaultCascadingRate;

    return cachedNarrowness = RateOf(data, controller.AllowedMove(), narrownessCalculator->CalculateRemainMissionRate());
}

bool CharacterBoosterCascadingCalculator::IsActivated() const
{
    return EventStanding::IsMaster && EventStanding::WinStreakCountAfterActivated < 3;
}

// ---- after a lost level

static const Q7NModule::Core::StringPlayerPrefs& LastFailedDate()
{
    [[clang::no_destroy]] static const Q7NModule::Core::StringPlayerPrefs stored(FailResumeCascadingCalculator::LastFailedDateKey);
    return stored;
}

bool FailResumeCascadingCalculator::IsActivated() const
{
    if (CheatData::IsCascadingTestMode) return true;
    // A text that cannot be read counts like the lowest date, which stands for no loss to make up
    // for.
    const DateTime lastFailed = DateTime::Parse(LastFailedDate().Get()).value_or(DateTime::MinValue());
    // Compares days, not hours: a loss late in the evening takes effect as soon as the date
    // changes, and one from weeks ago still does.
    return lastFailed != DateTime::MinValue() && lastFailed.Date() != Director::CommonTimeGetter().Today();
}

void FailResumeCascadingCalculator::OnGameEnd(bool isWin)
{
    // A win overwrites the loss with the lowest date, which ends the help at once. A new loss sets
    // today, so the help pauses until the next day.
    const DateTime date = isWin ? DateTime::MinValue() : Director::CommonTimeGetter().Today();
    // IsActivated reads this text back with DateTime::Parse, so the format has to stay one that it
    // understands.
    LastFailedDate().Set(date.ToString("yyyy-MM-dd'T'HH:mm:ss") + ".0000000");
}

bool PurchaseCascadingCalculator::IsActivated() const
{
    if (CheatData::IsCascadingTestMode) return true;
    const DateTime bought = Purchases::LastTime();
    // Runs for 24 hours from the purchase itself, the last moment included, and not by calendar
    // days as after a loss.
    return bought != DateTime::MinValue() && Director::CommonTimeGetter().Now() <= bought.AddHours(24);
}

}
