/*
 * Joins a step, its level and its tutorial step into one name in small letters and logs it as
 * "funnel_log".
 */
#include "platform/spare/FunnelLogHelper.h"

#include "engine/core/Words.h"
#include "platform/analytics/core/AnalyticsHelper.h"
#include "platform/analytics/core/AnalyticsUtils.h"

namespace Q7NModule::CommonLog
{

void FunnelLogHelper::SendLog(std::string step, int levelNumber, std::optional<int> tutorialStep)
{
    namespace Analytics = Q7NPlatform::AnalyticsBase;
    static constexpr std::string_view withoutLevel[] = {"session_start", "loading_start", "loading_end",    "tos_agreed",
                                                        "cmp",           "att",           "push_permission"};
    // The limit itself is still sent.
    if (!LimitLevelNumber || levelNumber > *LimitLevelNumber) return;
    // "level_start" at level 3 becomes "level_start_3", while the listed steps stay bare.
    if (std::ranges::find(withoutLevel, step) == std::end(withoutLevel)) step += fmt::format("_{}", levelNumber);
    if (tutorialStep) step += fmt::format("_{}", *tutorialStep);
    Analytics::AnalyticsHelper::LogEvent("funnel_log", {Engine::InSmallLetters(step)});
}

}
