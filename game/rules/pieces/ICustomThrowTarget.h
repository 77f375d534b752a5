#pragma once

namespace Custom
{

/// An entity that can arrive on its tile by being thrown there. Its view then shows the arrival, and clears the mark.
class ICustomThrowTarget
{
public:
    virtual void OnCreateByThrow() { isThrowing = true; }
    virtual bool IsThrowing() const { return isThrowing; }
    virtual void SetIsThrowing(bool value) { isThrowing = value; }

protected:
    ~ICustomThrowTarget() = default;

private:
    bool isThrowing = false;
};

}
