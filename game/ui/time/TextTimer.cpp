/*
 * Writes the remaining time into a text on every tick of a shared one-second worker, and notices
 * the moment when it runs out. Refresh asks GetTimerText, which takes the time from GetRemainTime
 * and its wording from Words; subclasses replace these. prevRemainTime carries the last running
 * time from one refresh to the next and is what makes the end be told once. CountdownText takes
 * its time either from a function given to CountDown or from the named entry in Ends.
 */
#include "game/ui/time/TextTimer.h"

#include "engine/core/Clock.h"
#include "foundation/config/Configuration.h"
#include "foundation/localization/LocalizationHelper.h"
#include "foundation/utility/Define.h"
#include "game/data/PlayerPrefsHelper.h"
#include "game/data/RegularEventInvoker.h"
#include "game/data/TimerManager.h"
#include "game/Prelude.h"

using RegularEventInvoker::Worker;

REGISTER(TextTimer)
REGISTER(CountdownText)

static const ListEntry countsToMidnight(CountdownText::Ends, "Midnight",
                                        [](const std::string&) { return PlayerPrefsHelper::UntilMidnight(); });

/// By what each node says of itself: those below become active only after the timer.
static Text* FirstActiveText(const Node& node)
{
    // A node's own text comes before those below it; the children are then searched in depth, each
    // branch to its end before the next.
    if (Text* const own = node.Get<Text>()) return own;
    for (const Ref<Node>& child : node.Children())
        if (Text* const found = child->IsActiveSelf() ? FirstActiveText(*child) : nullptr) return found;
    return nullptr;
}

void TextTimer::OnEnabled()
{
    Worker::DoEverySecond.Add(*this, &TextTimer::DoEverySecond);
    if (!timerText) timerText = FirstActiveText(GetNode());
    // Written at once, so that the text needn't wait for the first tick.
    Refresh();
    RefreshNextFrame().Start();
}

void TextTimer::OnDisabled() { Worker::RemoveEvent(*this); }

/// By then whoever has shown it has told it its time.
Task<> TextTimer::RefreshNextFrame()
{
    // The wait holds only while this is enabled.
    co_await Frame.Next(WhileEnabled());
    Refresh();
}

void TextTimer::Refresh()
{
    if (Q7NModule::Utility::Define::IS_EDITOR && Q7NModule::ConfigurationSystem::Configuration::Get<bool>("disableTextTimer", false))
        return;
    std::string shown = Guard([&] { return GetTimerText(); });
    if (timerText) timerText->SetText(std::move(shown)); // who heard of the end may have destroyed it
}

std::string TextTimer::Words(TimeSpan remaining) const { return Utility::TimerManager::ToStringByCommonFormat(remaining, isShortFormat); }

std::string TextTimer::GetTimerText()
{
    const TimeSpan remain = ExtraFinishedCondition() ? TimeSpan() : GetRemainTime();
    if (remain > TimeSpan())
    {
        prevRemainTime = remain;
        return Words(remain);
    }
    // Refreshes at 2 seconds, 1 second and 0 tell the end at the 0, and later ones find zero
    // stored. A timer that is first seen at zero tells nobody.
    if (std::exchange(prevRemainTime, TimeSpan()) != TimeSpan()) // before they hear of it, as they may refresh it
    {
        // A listener may destroy this timer, whose finishedKey is still read below.
        const Ref<TextTimer> kept(this);
        TellFinished().Start();
        OnFinished();
    }
    return finishedKey.empty() ? Words({}) : Localized(finishedKey);
}

Task<> TextTimer::TellFinished()
{
    try
    {
        // Waits for the listener's task and rethrows its failure. TellFinished is started without
        // being awaited, so the failure has to be caught here to be reported.
        if (Component* const listener = onFinished.IsEmpty() ? nullptr : onFinished.FindListener(GetNode()))
            co_await CallByName(*listener, onFinished.Call()).OrThrow();
    }
    catch (const std::exception& error)
    {
        Assertion::Check(false,
                         fmt::format("({}.OnFinished) {} on Invoke OnFinished!", ShortName(typeid(*this)), ShortName(typeid(error))));
    }
}

void CountdownText::OnCreated()
{
    // Finds a misspelt name when the node is created. An empty one is allowed, for those that are
    // given their time by CountDown.
    Assertion::Check(to.empty() || Ends.Has(to), fmt::format("{} counts down to \"{}\", which nobody has entered", GetNode().Name(), to));
}

TimeSpan CountdownText::GetRemainTime()
{
    // A function from CountDown goes before the template's name. With neither, the time left is
    // zero, which shows as finished.
    if (remain) return remain();
    return Ends.Call(to, of).value_or(TimeSpan());
}

std::string CountdownText::Words(TimeSpan remaining) const
{
    const std::string time = words ? words(remaining) : TextTimer::Words(remaining);
    // The text around the time also frames the zero that stays when finishedKey is empty.
    return says.empty() ? time : Localized(says, time);
}

void CountdownText::CountDownTo(DateTime localEnd)
{
    // Asks for the present time on every refresh; only the end is fixed.
    CountDown([localEnd] { return localEnd - PlayerPrefsHelper::Now(); });
}

void CountdownText::CountDown(std::function<TimeSpan()> remainTime, std::function<std::string(TimeSpan)> wording)
{
    remain = std::move(remainTime);
    words = std::move(wording);
    // An inactive one is written by OnEnabled later.
    if (IsActive()) Refresh();
}
