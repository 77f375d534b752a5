/*
 * Starts and ends the game: Begin runs the earliest stage at once and leaves the later ones to a
 * task that waits for the store and then for the first scene.
 */
#include "app/Startup.h"

#include "engine/core/Program.h"
#include "engine/scene/Scene.h"
#include "engine/store/Store.h"
#include "game/app/StoreNotice.h"
#include "sandbox/Sandbox.h"

using namespace Engine;

static Task<> StartOnceTheStoreIsRead()
{
    co_await StoreNotice::UntilRead().OrThrow();
    for (const StartStage stage : {StartStage::BeforeSplash, StartStage::CodeLoaded, StartStage::BeforeFirstScene}) AtStart::Run(stage);
    co_await Scenes::Load("Splash")->WhenLoaded().OrThrow();
    AtStart::Run(StartStage::AfterFirstScene);
    StoreNotice::Watch().Start();
}

void Startup::Begin()
{
    Sandbox::Install();
    AtStart::Run(StartStage::Earliest);
    StartOnceTheStoreIsRead().Start();
}

void Startup::End()
{
    Scenes::Quit();
    Program::Finish();
    // Goes last, as it was installed first.
    Sandbox::Remove();
}
