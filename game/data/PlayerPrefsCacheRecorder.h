#pragma once

#include "foundation/records/PlayerPrefsRecorder.h"
#include "game/data/PlayerPrefsHelper.h"

/// The recorder that the game's features share. Its dates have dashes, which PlayerPrefsHelper does not read, nor the other way round.
class PlayerPrefsCacheRecorder final : public Q7NModule::Recorder::PlayerPrefsRecorder
{
public:
    void DeleteAll() override { PlayerPrefsHelper::DeleteAll(); } // the whole store
};
