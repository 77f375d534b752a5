#pragma once

#include "engine/core/Describe.h"
#include "engine/input/Pointers.h"
#include "engine/scene/Binding.h"

namespace Engine
{

/// Beside a Text: a tap on <link=terms>these words</link> calls OnClickLink("terms").
///     <Text key="AgreeToTerms"/><TextLinks click="OnClickLink"/>
class TextLinks : public Component, public IPointerClick
{
    DESCRIBE(TextLinks, Component, click)

public:
    void OnPointerClick(PointerEvent& event) override;

protected:
    void OnCreated() override;

private:
    Binding click;
};

}
