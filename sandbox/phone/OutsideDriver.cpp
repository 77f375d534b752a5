// Plays the test driver that calls the game's marked operations from outside. What they answer is in the reports.
#include "engine/core/Clock.h"
#include "engine/core/Marks.h"
#include "foundation/utility/ProfileHooks.h"
#include "sandbox/Command.h"
#include "sandbox/Database.h"
#include "sandbox/Journal.h"
#include "sandbox/Sandbox.h"
#include "sandbox/Settings.h"

namespace Sandbox
{

using namespace Engine;

namespace
{

// Splits at the first dot: "Shop.Buy" looks for the operation "Buy" of the class "Shop". A call
// without a dot, an unknown class, or an operation that is not static or not marked for the driver
// ends in the exception.
const Operation& FindMarked(std::string_view call)
{
    const size_t point = call.find('.');
    const Description* description = Description::Find(call.substr(0, point));
    if (description && point != call.npos)
        for (const MarkedOperation& marked : MarkedOperations(*description, "Driver"))
            if (marked.operation->name == call.substr(point + 1) && marked.operation->isStatic) return *marked.operation;
    throw std::invalid_argument(fmt::format("no operation {} is open to a driver", call));
}

// Each failure is caught here and becomes part of the report, so a bad call still leaves an entry
// in the journal. The text is taken by value because the coroutine can go on after the caller's
// row is gone.
Task<> Call(std::string call)
{
    JsonObject report;
    try
    {
        if (!ProfileHooks::IsEnableCheat()) throw std::runtime_error("only a tester's game has a driver: see sandbox user-level");
        const auto [name, arguments] = SplitCall(call);
        report["answer"] = co_await FindMarked(name).Call(nullptr, arguments).OrThrow();
    }
    catch (const std::exception& failure)
    {
        report["failure"] = failure.what();
    }
    Journal::Add(Journal::Driver, call, report);
}

/// Several may come between two looks at the settings, which have only the number of the last.
const bool hasCallsTable = (Database::AddTables("CREATE TABLE IF NOT EXISTS driver_calls (id INTEGER PRIMARY KEY, call TEXT)"), true);

// An empty table gives 0 instead of null, so there is a number to read.
int64_t LastCall() { return std::stoll(Database::Find("SELECT IFNULL(MAX(id), 0) FROM driver_calls").value()); }

const Part listensToTheDriver([]
{
    // Static, because the listener uses both long after this function has returned.
    static Object listener;
    static int64_t heard;
    // Calls from before the start are not played again.
    heard = LastCall();
    Settings::OnChanged.Add(listener, [](const std::string& setting)
    {
        if (setting != "call") return;
        // With 4 heard and rows 5 and 6 added since, one change of the setting runs both, in the
        // order in which they were asked.
        for (const Row& row : Database::Run("SELECT id, call FROM driver_calls WHERE id > ? ORDER BY id", {heard}))
        {
            heard = std::stoll(row[0]);
            Call(row[1]).Start();
        }
    });
});

const Command callCommand("call", "CLASS.OPERATION", "has a running game do what a test driver asks; see reports driver",
                          [](const Words& words)
{
    // The row goes in before the setting changes, since the listener reads the table as soon as it
    // hears of the change. The new id makes the setting differ even when the same call is asked
    // twice.
    Database::Run("INSERT INTO driver_calls VALUES (NULL, ?)", {words[0]});
    Settings::Set("call", std::to_string(LastCall()));
    return "asked; `sandbox reports driver` shows the answer";
});

}

}
