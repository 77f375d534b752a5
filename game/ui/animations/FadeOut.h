#pragma once

#include "engine/drawing/Image.h"
#include "game/Prelude.h"
#include "ui_framework/pools/Recycler.h"

/// A white curtain over everything that comes, stays a moment, and goes.
class FadeOut : public Q7NModule::VQPool::Recycler
{
    DESCRIBE(FadeOut, Q7NModule::VQPool::Recycler, curtain, duration, delay)

public:
    Task<> Show();

protected:
    void OnCreated() override { curtain->SetColor({1, 1, 1, 0}); }

private:
    Weak<Image> curtain;
    float duration = 1.5f, delay = 0.2f; // of each fade, and between them
};

struct FadeOutHelper
{
    static Task<> Show(); // with a curtain from the pool
    static inline bool IsShowing = false;
};
