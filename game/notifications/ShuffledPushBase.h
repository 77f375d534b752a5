#pragma once

#include "game/notifications/PushInfoFactory.h"

/// A message that comes some days after today, in one of several wordings: "Comeback3_1" to "Comeback3_3".
struct ShuffledPushInfo
{
    int PushDay;
    PushMessageKey PushKey;
    int CandidateCount;

    bool HasSingleCandidate() const { return CandidateCount == 1; }

    // ---- stored

    /// The order of the wordings. It is drawn once, and again only when what is stored is no order of them all.
    std::vector<int> ShuffledIndexList() const;
    int IndexOfShuffledIndexes() const;
    void SetIndexOfShuffledIndexes(int value) const;
    DateTime LastPushAlarmDate() const;
    void SetLastPushAlarmDate(DateTime value) const;

private:
    std::string KeyOf(std::string_view member) const;
};

/// Reminders that count their days from the last visit to the lobby. A message moves on to its next wording when its time has come.
class ShuffledPushBase : public Q7NModule::PushCenter::PushBase
{
public:
    using PushInfo = Q7NModule::PushCenter::PushInfo;

    Q7NModule::PushCenter::PushTiming PushTiming() const override { return Q7NModule::PushCenter::PushTiming::OnLoad; }
    Generator<PushInfo> GetPushInfos() override;

    virtual int PushReceiveHour() const = 0;
    virtual int PushReceiveMinute() const = 0;
    virtual std::vector<ShuffledPushInfo> Messages() const = 0;
    virtual bool CanPush() const { return true; }

    DateTime GetPushTime(int pushDay) const;

private:
    std::string NameOf(const ShuffledPushInfo& message) const; // for the log
    std::optional<int> NextVariant(const ShuffledPushInfo& message) const;
};
