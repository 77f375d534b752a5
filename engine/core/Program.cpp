#include "engine/core/Program.h"

#include "engine/core/Calendar.h"
#include "engine/core/Clock.h"
#include "engine/core/Threads.h"

namespace Engine
{

namespace
{

struct StartAction
{
    int order;
    void (*run)();
    std::source_location where;
};

std::vector<StartAction>& ActionsOf(StartStage stage)
{
    static std::array<std::vector<StartAction>, 5> actions;
    return actions[int(stage)];
}

std::vector<std::function<void()>>& PartsOf(FrameStage stage)
{
    static std::array<std::vector<std::function<void()>>, 6> parts;
    return parts[int(stage)];
}

}

AtStart::AtStart(StartStage stage, void (*action)(), int order, std::source_location where)
{
    ActionsOf(stage).push_back({order, action, where});
}

void AtStart::Run(StartStage stage)
{
    std::ranges::stable_sort(ActionsOf(stage), {}, &StartAction::order);
    for (const StartAction& action : ActionsOf(stage)) Guard(action.run, action.where);
}

void Program::At(FrameStage stage, std::function<void()> part) { PartsOf(stage).push_back(std::move(part)); }

void Program::Run(FrameStage stage)
{
    for (const auto& part : PartsOf(stage)) Guard(part);
}

void Program::Step(float seconds)
{
    Calendar::OnStep(seconds);
    Run(FrameStage::Input);
    Threads::RunPosted();
    Frame.Step(seconds);
    Run(FrameStage::Updates);
    Frame.Run(FramePhase::Fixed);
    Run(FrameStage::Tweens);
    Run(FrameStage::LateUpdates);
    Frame.Run(FramePhase::Late);
}

void Program::Draw()
{
    Run(FrameStage::Drawing);
    Frame.Run(FramePhase::End);
}

void Program::Finish()
{
    Threads::Finish();
    Frame.CancelAll();
    Run(FrameStage::Finish);
    Frame.CancelAll();
    Threads::Finish();
}

}
