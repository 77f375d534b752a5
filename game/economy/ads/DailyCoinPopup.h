/*
 * Declares a popup built around a table of three coin rewards, 80, 90 and 100, one for each video.
 * The table's length is also the daily limit, and todayWatchCount holds the popup's own copy of
 * the day's progress.
 */
#pragma once

#include "engine/interface/Button.h"
#include "engine/text/Text.h"
#include "game/data/RewardInfo.h"
#include "game/ui/gauges/Gauge.h"
#include "game/ui/Popup.h"

class CountdownText;

/// Coins for three videos a day. The watching is switched off.
class DailyCoinPopup final : public Popup<>
{
    DESCRIBE(DailyCoinPopup, BasePopupHandler, timer, videoButton, videoButtonText, gauge, rewardCountTexts, rewardGainIcons, OnClickVideo,
             OnClickQuit)

public:
    static constexpr bool CanWatchVideo = false;
    static RewardInfos Rewards() { return {RewardInfo::Coin(80), RewardInfo::Coin(90), RewardInfo::Coin(100)}; }
    static int GetTodayWatchCount();

    void OnWillEnter() override;
    void OnDidLeave() override;
    bool HandleClickOutside() const override { return true; }
    std::vector<Sample> Samples() const override;

    void OnClickVideo();
    void OnClickQuit();
    void GiveReward(); // for one video that was watched

    RewardInfo CurrentReward = RewardInfo::Coin(80);

private:
    // Counts the table, so three entries give a limit of 3 and a fourth would raise it to 4. The
    // nodes in rewardCountTexts and rewardGainIcons are separate lists and do not grow with it.
    static int DailyLimit() { return int(Rewards().size()); }
    void UpdateButtonText();
    void UpdateCheckMark();
    Task<> UpdateGaugeAndShowRewardPopup();

    Weak<CountdownText> timer;
    Weak<Button> videoButton;
    Weak<Text> videoButtonText;
    Weak<Gauge> gauge;
    std::vector<Weak<Node>> rewardCountTexts, rewardGainIcons;
    int todayWatchCount = 0;
};
