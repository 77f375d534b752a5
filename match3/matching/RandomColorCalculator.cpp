/*
 * Gives real colours to the entities whose colour is RANDOM, and tries again until the board is
 * interactable or the attempts run out. Two of the calculators also try to avoid matches that
 * stand ready, one working on the board itself and the other on a clone whose colours are copied
 * back; the third accepts such matches.
 */
#include "match3/matching/RandomColorCalculator.h"

#include "match3/matching/ColorCalculator.h"
#include "match3/matching/InteractionHelper.h"
#include "match3/model/EditorLogger.h"
#include "match3/model/IPlayGameController.h"

using namespace Engine;

namespace Gildrake
{

static constexpr const char* NoCombination = "Cannot Found Matchable Color Combination";
static constexpr const char* NoColor = "CalculateRandomColor: Cannot Found No Match";

using Carriers = std::vector<std::pair<Tile*, IColor*>>;

static Carriers GetRandomColorEntities(const IPlayGameController& controller)
{
    Carriers carriers;
    // Carriers are collected once, before the first attempt, because afterwards their colour no
    // longer tells them apart from the others.
    for (Tile* tile : controller.Tiles())
        for (Entity* entity : tile->Entities())
            if (IColor* carrier = entity->As<IColor>(); carrier && carrier->Color() == ColorIndex::RANDOM)
                carriers.emplace_back(tile, carrier);
    return carriers;
}

/// Until it succeeds, count times at most. What the last time did stays.
template <class Attempt> static bool RepeatUntil(int count, const char* warning, Attempt&& succeeds)
{
    // A count of 0 or less makes no attempt and goes straight to the warning.
    for (int i = 0; i < count; ++i)
        if (succeeds()) return true;
    if (EditorLogger::EnableLogWarning()) EditorLogger::LogWarning(warning);
    return false;
}

/// Each piece gets a colour that does not match with those around it now.
static void ColorWithoutMatch(IPlayGameController& controller, const Carriers& carriers, int retryCount)
{
    // The result of RepeatUntil is not used: a piece that runs out of tries keeps its last colour,
    // even if it matches, and the next piece is coloured against it.
    for (const auto& [tile, carrier] : carriers)
        RepeatUntil(retryCount, NoColor, [&]
        {
            carrier->SetColor(ColorCalculator::CalculateRandomColor(controller));
            return !InteractionHelper::HasMatch(controller, *tile);
        });
}

void Match3NoCloneRandomColorCalculator::Calculate(IPlayGameController& controller)
{
    const Carriers carriers = GetRandomColorEntities(controller);
    RepeatUntil(RANDOM_RETRY_COUNT, NoCombination, [&]
    {
        // The retries are nested, so n carriers may take up to n * RANDOM_RETRY_COUNT *
        // RANDOM_RETRY_COUNT draws.
        ColorWithoutMatch(controller, carriers, RANDOM_RETRY_COUNT);
        return InteractionHelper::IsInteractable(controller, {});
    });
}

void Match3RandomColorCalculator::Calculate(IPlayGameController& controller)
{
    const Ref<IPlayGameController> clone = controller.Clone();
    // These pointers lead into the clone, which must therefore live until the colours are copied
    // back.
    const Carriers carriers = GetRandomColorEntities(*clone);
    RepeatUntil(RANDOM_RETRY_COUNT, NoCombination, [&]
    {
        // Puts the carriers back to RANDOM so that the colours of a failed attempt do not
        // influence the next one.
        for (const auto& [tile, carrier] : carriers) carrier->SetColor(ColorIndex::RANDOM);
        ColorWithoutMatch(*clone, carriers, RANDOM_RETRY_COUNT);
        return InteractionHelper::IsInteractable(*clone, {});
    });
    // Runs after a failure too, so the board then gets the colours of the last attempt.
    controller.CopyColorFrom(*clone);
}

void SameMatchRandomColorCalculator::Calculate(IPlayGameController& controller)
{
    const Carriers carriers = GetRandomColorEntities(controller);
    RepeatUntil(RANDOM_RETRY_COUNT, NoCombination, [&]
    {
        for (const auto& [tile, carrier] : carriers) carrier->SetColor(ColorCalculator::CalculateRandomColor(controller));
        return InteractionHelper::IsInteractable(controller, {});
    });
}

}
