/*
 * Turns the colour priorities of a level into the weights by which colours fall. A static table,
 * shared by all settings and rebuilt from the configuration whenever one is constructed, gives a
 * weight for each pair of difficulty and priority. ResetProbabilities looks the level's priorities
 * up in it, first after initialization in a game and again at each new turn, since the difficulty
 * may have changed.
 */
#include "match3/model/NormalPieceGlobalSetting.h"

#include "match3/model/Configuration.h"
#include "match3/model/IGameInitializer.h"
#include "match3/model/IPlayGameController.h"

using namespace Engine;

namespace Gildrake
{

NormalPieceGlobalSetting::NormalPieceGlobalSetting(IGameInitializer& initializer)
    : GlobalSettingWithParameter(GlobalSettingIndex::NORMAL_PIECE, initializer)
{
    parameter.ColorPriorities.assign(initializer.ColorNames().size(), NormalPieceColorPriority::LOW);
    Guard([] { CreateProbabilities(); }); // or the former ones stay
}

void NormalPieceGlobalSetting::CreateProbabilities()
{
    using enum NormalPieceColorPriority;
    const Ref<const Configuration> configuration = ConfigurationUtility::GetCurrentConfiguration();
    // Filled apart from the shared table, so that an exception halfway leaves the former weights
    // whole.
    decltype(probabilityByDifficulties) made;
    for (const DynamicDifficulty difficulty : {DynamicDifficulty::EASY, DynamicDifficulty::NORMAL, DynamicDifficulty::HARD})
    {
        made[{difficulty, NONE}] = 0;
        made[{difficulty, LOW}] = DEFAULT_PROBABILITY;
        made[{difficulty, HIGH}] = configuration->normalPieceHighRatio.at(difficulty);
    }
    probabilityByDifficulties = std::move(made);
}

bool NormalPieceGlobalSetting::IsEqual(const GlobalSetting* other) const
{
    // Any other setting of this class counts as equal, whatever its priorities; null does not.
    return dynamic_cast<const NormalPieceGlobalSetting*>(other) != nullptr;
}

void NormalPieceGlobalSetting::SetParameter(const Parameter& value)
{
    GlobalSettingWithParameter::SetParameter(value);
    const size_t colors = Initializer().ColorNames().size();
    // A level that names none has them all alike: without a colour nothing could fall.
    if (parameter.ColorPriorities.empty()) parameter.ColorPriorities.assign(colors, NormalPieceColorPriority::LOW);
    // A shorter list is filled up with NONE: if a level names 4 of 6 colours, the last two get
    // weight 0. Surplus entries are cut off.
    parameter.ColorPriorities.resize(colors, NormalPieceColorPriority::NONE);
}

void NormalPieceGlobalSetting::ResetProbabilities(DynamicDifficulty difficulty)
{
    if (probabilityByDifficulties.empty()) throw NullReference("probabilityByDifficulties MUST INITIALIZED");
    std::vector<int> weights;
    for (const NormalPieceColorPriority priority : parameter.ColorPriorities)
    {
        const auto weight = probabilityByDifficulties.find({difficulty, priority});
        // With HIGH at 150, the priorities LOW, HIGH, NONE give 100, 150, 0. A pair that the table
        // lacks weighs 0 here, whereas GetRatio throws for it.
        weights.push_back(weight == probabilityByDifficulties.end() ? 0 : weight->second);
    }
    probabilities = std::move(weights);
}

void NormalPieceGlobalSetting::AfterInitialize(IGameController& controller)
{
    if (auto* play = dynamic_cast<IPlayGameController*>(&controller)) ResetProbabilities(play->CurrentDynamicDifficulty());
}

void NormalPieceGlobalSetting::OnStartGame(IPlayGameController& controller) { controller.GetSubjectManager().SubscribeSubjects(*this); }
void NormalPieceGlobalSetting::OnStartNewTurn(IPlayGameController& controller)
{
    // This also replaces weights given through SetProbabilities, which therefore last until the
    // next turn at most.
    ResetProbabilities(controller.CurrentDynamicDifficulty());
}

// The share of one single colour: with LOW, LOW, HIGH and HIGH at 200 the sum is 400, so HIGH
// yields 0.5 and LOW 0.25.
float NormalPieceGlobalSetting::GetRatio(DynamicDifficulty difficulty, NormalPieceColorPriority newColorPriority) const
{
    int sum = 0;
    for (const NormalPieceColorPriority priority : parameter.ColorPriorities) sum += probabilityByDifficulties.at({difficulty, priority});
    return float(probabilityByDifficulties.at({difficulty, newColorPriority})) / float(sum);
}

}
