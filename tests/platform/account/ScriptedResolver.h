/*
 * Stands in for the player when two accounts collide, by noting both user ids before it waits, so
 * a test can read them while the answer is pending, and then giving the choice fixed at
 * construction.
 */
#pragma once

#include "engine/core/Clock.h"
#include "platform/account/TalvorHelper.h"

/// Decides between two accounts without asking the player:
///     TalvorHelper::SetDuplicateLoginResolver(New<ScriptedResolver>(ScriptedResolver::Choice::SelectServer));
struct ScriptedResolver : Q7NPlatform::Talvor::IDuplicateLoginResolver
{
    using Choice = Q7NPlatform::Talvor::ResolveDuplicateLoginResult;

    Choice choice;
    bool isReady = true;
    std::string client, server;

    explicit ScriptedResolver(Choice choice) : choice(choice) {}
    int executeOrder() const override { return -1000; }
    bool IsReadyToResolve() const override { return isReady; }
    Engine::Task<Choice> Execute(std::string clientUserId, std::string, std::string serverUserId, std::string) override
    {
        client = clientUserId;
        server = serverUserId;
        co_await Engine::Frame.Delay(1);
        // Error is thrown rather than returned, so the caller meets a task that fails one frame
        // after it began.
        if (choice == Choice::Error) throw std::runtime_error("the resolver broke");
        co_return choice;
    }
    Engine::Task<bool> ProcessAfterResolve(Choice) override { return Engine::Task<bool>::Done(true); }
};
