#pragma once

#include "engine/core/DateTime.h"
#include "engine/core/Event.h"
#include "engine/core/OrderedList.h"
#include "engine/scene/Binding.h"
#include "engine/text/Text.h"
#include "game/Prelude.h"

/// A countdown in the common wording, written anew each second while it is active, and "Finished" or the template's own word once the
/// time is up; with an empty finishedKey it stays at zero. Without a timerText it takes the first active text at or below its node.
class TextTimer : public Component
{
    DESCRIBE(TextTimer, Component, isShortFormat, timerText, finishedKey, onFinished)

public:
    /// Once, when a countdown that was seen running has reached zero; as is the template's onFinished.
    Event<> OnFinished;

    void Refresh();

protected:
    virtual void DoEverySecond() { Refresh(); }
    virtual TimeSpan GetRemainTime() = 0;
    virtual bool ExtraFinishedCondition() { return false; } // over, whatever time is left
    virtual std::string GetTimerText();
    virtual std::string Words(TimeSpan remaining) const;
    TimeSpan PrevRemainTime() const { return prevRemainTime; }

    void OnEnabled() override;
    void OnDisabled() override;

private:
    Task<> RefreshNextFrame();
    Task<> TellFinished();

    bool isShortFormat = false;
    Weak<Text> timerText;
    std::string finishedKey = "Finished";
    Binding onFinished;
    TimeSpan prevRemainTime;
};

/// The countdown of every screen. Its template names what it counts to, and may give a text around the time:
///     <CountdownText to="Midnight" says="Next reward in {0}"/>
///     <CountdownText to="Bundle" of="Lucky" onFinished="Refresh"/>
/// Who knows an end enters it, and whoever has one at hand calls CountDown instead:
///     static const ListEntry countsToTheSurvey(CountdownText::Ends, "Survey", [](const std::string&) { return
///     SurveyHelper::GetRemainTime(); });
class CountdownText : public TextTimer
{
    DESCRIBE(CountdownText, TextTimer, to, of, says)

public:
    /// The time that is left, by name; the argument is the template's `of`.
    static inline Handlers<TimeSpan(const std::string&), std::string_view> Ends;

    void CountDownTo(DateTime localEnd);
    /// Some have a wording of their own.
    void CountDown(std::function<TimeSpan()> remainTime, std::function<std::string(TimeSpan)> words = {});

protected:
    void OnCreated() override;
    TimeSpan GetRemainTime() override;
    std::string Words(TimeSpan remaining) const override;

private:
    std::string to, of, says;
    std::function<TimeSpan()> remain;
    std::function<std::string(TimeSpan)> words;
};
