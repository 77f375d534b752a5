#pragma once

#include "match3/model/CameraParameter.h"
#include "match3/model/GlobalSetting.h"

namespace Gildrake
{

/// The stages of a board that is larger than the screen.
class CameraGlobalSetting : public GlobalSettingWithParameter<CameraParameter>
{
    GLOBAL_SETTING(CameraGlobalSetting)

public:
    explicit CameraGlobalSetting(IGameInitializer& initializer) : GlobalSettingWithParameter(GlobalSettingIndex::CAMERA, initializer) {}
    bool Exclusive() const override { return true; }

    /// Notes where each window began, and gives its missions the tiles inside it.
    void InitializeAfterLoad(IGameController& controller) override;
};

}
