#pragma once

#include "game/lobby/entry_tasks/EntryStep.h"

/// The bundles' steps of an entry into the lobby.
struct BundleEntrySteps
{
    static Task<> CheckBundlePopup();
    static Task<EntryStep::Result> CheckLimitedBundle();
    static Task<> CheckWeekendBundle(); // in no list while that bundle is switched off
};
