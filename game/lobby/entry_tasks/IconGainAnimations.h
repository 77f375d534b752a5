#pragma once

#include "engine/core/OrderedList.h"
#include "game/Prelude.h"
#include "game/ui/PageSpeedHandler.h"

/// One run of the side bar's icons showing what the last level earned. A touch hurries it.
///     static const ListEntry showsGain(IconGainAnimations::Icons, 60, [](Ref<IconGainAnimations> run) -> Task<bool>
///     {
///         if (CanShowGainAnim()) co_await run->Overlap(ShowGainAnim());
///         co_return false;
///     });
/// An answer of true says that the icon is missing: those after it are not asked, and the step has failed.
class IconGainAnimations : public Object
{
public:
    static constexpr float IconGainAnimationInterval = 0.33f;

    static inline OrderedList<Task<bool>(Ref<IconGainAnimations>)> Icons; // the piggy bank has place 20

    /// False when an icon was missing.
    static Task<bool> Run();

    // After either of these two the run ends with a pause.
    Task<> Await(Task<> animation);
    Task<> Overlap(Task<> animation, float headStart = IconGainAnimationInterval); // the next begins while it runs

    /// For a popup or a lesson, which a touch must not hurry.
    Task<> WithoutHurry(Task<> sequence);

private:
    std::optional<PageSpeedHandler::Hurry> hurry{std::in_place};
    bool anyAnimationShow = false;
    std::vector<Task<>> overlapping;
};
