#include "engine/core/Program.h"

#include "engine/core/Calendar.h"
#include "engine/core/Clock.h"
#include "engine/core/Threads.h"

namespace Engine
{

namespace
{

std::vector<std::function<void()>>& PartsOf(FrameStage stage)
{
    static std::array<std::vector<std::function<void()>>, int(FrameStage::Finish) + 1> parts;
    return parts[int(stage)];
}

}

void Program::At(FrameStage stage, std::function<void()> part) { PartsOf(stage).push_back(std::move(part)); }

void Program::Run(FrameStage stage)
{
    for (const auto& part : PartsOf(stage)) Guard(part);
}

void Program::Step(float seconds)
{
    Calendar::OnStep(seconds);
    isInFrame = true;
    Run(FrameStage::Input);
    Threads::RunPosted();
    Frame.Step(seconds);
    Run(FrameStage::Updates);
    Frame.Run(FramePhase::Fixed);
    Run(FrameStage::Tweens);
    Run(FrameStage::LateUpdates);
    Frame.Run(FramePhase::Late);
    isInFrame = false;
    EndTransaction();
}

void Program::Draw()
{
    Run(FrameStage::Drawing);
    Frame.Run(FramePhase::End);
    EndTransaction();
}

void Program::EndTransaction()
{
    if (!isInFrame) Run(FrameStage::End);
}

void Program::Finish()
{
    Threads::Finish();
    Frame.CancelAll();
    Run(FrameStage::Finish);
    Frame.CancelAll();
    Threads::Finish();
    EndTransaction();
}

}
