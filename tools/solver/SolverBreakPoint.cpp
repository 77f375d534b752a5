/*
 * Writes a solver's choices on the board while it is paused. OnPaused clears the former labels,
 * finds the best choice for each starting tile and hangs a pooled label on that tile. The labels
 * are remembered weakly, so that Resume, the next pause or the destructor can give them back.
 */
#include "tools/solver/SolverBreakPoint.h"

#include "engine/text/Text.h"
#include "match3/view/PlayGameView.h"
#include "ui_framework/pools/Pool.h"

namespace Custom
{

using Q7NModule::VQPool::Pool;

std::string SolverBreakPoint::LabelOf(const SolverChoice& choice)
{
    // The difference of the first two tile indices, which grow to the right and upwards: on a
    // board nine wide, 10 to 11 is R and 10 to 19 is T.
    const int way = choice.inputs.size() < 2 ? 0 : choice.inputs[1] - choice.inputs[0];
    const char* direction = choice.inputs.size() < 2 ? "S" : way == 1 ? "R" : way == -1 ? "L" : way > 1 ? "T" : way < -1 ? "B" : "";
    return fmt::format("{0}\n{1}", choice.score, direction);
}

void SolverBreakPoint::OnPaused(const SolverStatus& currentStatus)
{
    Clear();
    const auto* view = dynamic_cast<View::PlayGameView*>(currentStatus.controller->View().Get());
    if (!view) return;
    std::map<int, const SolverChoice*> best; // by the tile where they begin
    // A new key starts as null and takes the first choice; with equal scores the earlier one
    // stays.
    for (const SolverChoice& choice : currentStatus.currentChoices)
        if (const SolverChoice*& former = best[choice.inputs.front()]; !former || choice.score > former->score) former = &choice;
    for (const auto& [index, choice] : best)
    {
        const Ptr<Node> label = Pool::GetItem("TileFlyawayText", view->GetTileView(index)->GetNode());
        label->SetLocalPosition({});
        label->SetScale(1);
        const bool isPicked = index == currentStatus.pickedInput.front();
        label->GetBelow<Text>(true)->SetText(isPicked ? fmt::format("<color=#FF0000>{}</color>", LabelOf(*choice)) : LabelOf(*choice));
        labels.emplace_back(label);
    }
}

void SolverBreakPoint::Resume()
{
    IBreakPoint::Resume();
    Clear();
}

void SolverBreakPoint::Clear()
{
    // A label may have gone with its tile, so only those still alive go back to the pool.
    for (const Weak<Node>& label : std::exchange(labels, {}))
        if (label) Pool::AbandonImmediate(label.IfAlive());
}

}
