#pragma once

#include "engine/core/TimeScale.h"
#include "engine/scene/Node.h"
#include "game/Prelude.h"

/// On the lobby's play button. Who presses it while the lobby still shows what he has earned need not wait and press again: the rest runs
/// by, and his next level opens, unless somebody asks him something before.
class EagerPlay : public Component
{
    DESCRIBE(EagerPlay, Component)

protected:
    void OnUpdate() override;
    void OnDisabled() override { SetEager(false); }

private:
    bool IsUnderFinger() const;
    void SetEager(bool value);

    bool isEager = false;
    TimeScale speed;
};
