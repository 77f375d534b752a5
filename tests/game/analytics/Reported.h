#pragma once

#include "game/analytics/LogHelper.h"
#include "platform/analytics/core/AnalyticsHelper.h"
#include "sandbox/Journal.h"
#include "tests/GameTest.h"

/// What has reached one of the outside services, oldest first:
///     Reported::WaitForAll(); // in the script
///     EXPECT_EQ(Reported::Rows("survey"), (std::vector<Reported::Texts>{{"2"}}));
struct Reported
{
    using Texts = std::vector<std::string>;

    /// The game sends its lines to the log server a few at a time. After this, all that it has logged so far are there.
    static void WaitForAll()
    {
        const size_t before = Rows("flush").size();
        Q7NPlatform::AnalyticsBase::AnalyticsHelper::SetLogInterval(0);
        LogHelper::SendCustomLog("flush");
        GameTest::WaitUntil([&] { return GameTest::Step(10), Rows("flush").size() > before; });
    }

    static Texts Names(std::string_view journal, std::string_view beginning = "")
    {
        Texts names;
        for (const auto& entry : Sandbox::Journal::Read(journal))
            if (entry.what.starts_with(beginning)) names.push_back(entry.what);
        return names;
    }

    static std::vector<Engine::JsonObject> All(std::string_view journal, std::string_view event)
    {
        std::vector<Engine::JsonObject> all;
        for (const auto& entry : Sandbox::Journal::Read(journal))
            if (entry.what == event) all.push_back(entry.values);
        return all;
    }

    /// The log server's lines of one event, each as its values v1, v2…
    static std::vector<Texts> Rows(std::string_view event)
    {
        std::vector<Texts> rows;
        for (const Engine::JsonObject& values : All(Sandbox::Journal::LogServer, event))
        {
            Texts& row = rows.emplace_back();
            while (const Engine::Json* value = values.if_contains(fmt::format("v{}", row.size() + 1))) row.emplace_back(value->as_string());
        }
        return rows;
    }
};
