/*
 * Names the kinds of ad, the ways in which a show can end and the answer to whether a rewarded
 * video can be offered. The result enums travel through the close callbacks of the ad units, while
 * AdShowStatusResult carries a day's counts together with a status chosen by whoever fills it in.
 */
#pragma once

#include "engine/core/DateTime.h"
#include "engine/core/Describe.h"

/// The bits of AdManager::Run.
struct AdManagerMode
{
    // Modes are combined with |, so each kind needs a bit of its own: Banner | Video is 257 and
    // All is 273.
    static constexpr int Banner = 1, Interstitial = 16, Video = 256, All = Banner | Interstitial | Video;
};

namespace Vorteq::Promotion
{

NAMED_ENUM(AdType, NONE, INTERSTITIAL, BANNER, VIDEO)

NAMED_ENUM(AdAllowedType, PROHIBITED, RESTRICTED, ALL)

NAMED_ENUM(AdSize, None, Banner, MediumRectangle, IABBanner, Leaderboard, SmartBanner, AdaptiveBanner)

enum class MediationInitTiming { AtCreation, AtFirstStart };

NAMED_ENUM(InterstitialResult, CLICKED, CLOSED, SHOW_FAILED, NOT_POSSIBLE_TO_SHOW, NOT_LOADED)

NAMED_ENUM(VideoResult, COMPLETE_SHOW, USER_CANCELED, SHOW_FAILED, NOT_POSSIBLE_TO_SHOW, LOAD_TIMEOUT, DAILY_LIMIT_REACHED)

/// Of a unit that holds one full-screen ad at a time.
NAMED_ENUM(FullScreenStatus, None, Init, Loading, Loaded, Show)

enum class AdShowStatus { SHOWABLE, DAILY_LIMIT_REACHED, NOT_SHOWABLE };

/// Whether a rewarded video may be offered today.
struct AdShowStatusResult
{
    int todayAdExposureCount = 0, maxAdExposureCount = 0;
    AdShowStatus adShowStatus = AdShowStatus::SHOWABLE;
    Engine::TimeSpan timeToNextAdReset = {};

    // Reaching the limit is enough: with a limit of 5, a count of 4 is below it and 5 is not. A
    // limit of 0 is reached from the start.
    bool IsVideoExposureLimitReached() const { return todayAdExposureCount >= maxAdExposureCount; }
};

}

template <> struct Engine::Neutral<Vorteq::Promotion::VideoResult>
{
    // COMPLETE_SHOW comes first in the enum, so the neutral value is named here; otherwise an
    // answer nobody gave could pass for a fully watched video.
    static auto Value() { return Vorteq::Promotion::VideoResult::SHOW_FAILED; }
};
template <> struct Engine::Neutral<Vorteq::Promotion::InterstitialResult>
{
    static auto Value() { return Vorteq::Promotion::InterstitialResult::SHOW_FAILED; }
};
