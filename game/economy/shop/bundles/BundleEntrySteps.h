#pragma once

#include "game/lobby/entry_tasks/EntryStep.h"

/// The bundles' steps of an entry into the lobby.
struct BundleEntrySteps
{
    static Engine::Task<> CheckBundlePopup();
    static Engine::Task<EntryStep::Result> CheckLimitedBundle();
    static Engine::Task<> CheckWeekendBundle(); // in no list while that bundle is switched off
};
