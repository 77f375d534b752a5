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
}

bool NormalPieceGlobalSetting::IsEqual(const GlobalSetting* other) const
{
    return dynamic_cast<const NormalPieceGlobalSetting*>(other) != nullptr;
}

void NormalPieceGlobalSetting::SetParameter(const Parameter& value)
{
    GlobalSettingWithParameter::SetParameter(value);
    const size_t colors = Initializer().ColorNames().size();
    if (parameter.ColorPriorities.empty()) parameter.ColorPriorities.assign(colors, NormalPieceColorPriority::LOW);
    parameter.ColorPriorities.resize(colors, NormalPieceColorPriority::NONE);
}

int NormalPieceGlobalSetting::Weight(DynamicDifficulty difficulty, NormalPieceColorPriority priority)
{
    switch (priority)
    {
    case NormalPieceColorPriority::LOW: return DEFAULT_PROBABILITY;
    case NormalPieceColorPriority::HIGH: return ConfigurationUtility::GetCurrentConfiguration()->normalPieceHighRatio.at(difficulty);
    default: return 0;
    }
}

void NormalPieceGlobalSetting::ResetProbabilities(DynamicDifficulty difficulty)
{
    std::vector<int> weights;
    for (NormalPieceColorPriority priority : parameter.ColorPriorities) weights.push_back(Weight(difficulty, priority));
    probabilities = std::move(weights);
}

void NormalPieceGlobalSetting::AfterInitialize(IGameController& controller)
{
    if (auto* play = dynamic_cast<IPlayGameController*>(&controller)) ResetProbabilities(play->CurrentDynamicDifficulty());
}

void NormalPieceGlobalSetting::OnStartGame(IPlayGameController& controller) { controller.GetSubjectManager().SubscribeSubjects(*this); }
void NormalPieceGlobalSetting::OnStartNewTurn(IPlayGameController& controller)
{
    ResetProbabilities(controller.CurrentDynamicDifficulty());
}

float NormalPieceGlobalSetting::GetRatio(DynamicDifficulty difficulty, NormalPieceColorPriority newColorPriority) const
{
    int sum = 0;
    for (NormalPieceColorPriority priority : parameter.ColorPriorities) sum += Weight(difficulty, priority);
    return float(Weight(difficulty, newColorPriority)) / float(sum);
}

}
