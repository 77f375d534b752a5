#pragma once

#include "match3/model/IGameController.h"

namespace Gildrake
{

class IEditGameView;

/// The controller of the level editor.
class IEditGameController : public virtual IGameController
{
public:
    virtual std::optional<std::string> Description() const = 0; // none until it is set
    virtual void SetDescription(std::optional<std::string> description) = 0;
    virtual Ptr<IEditGameView> View() const = 0;
};

}
