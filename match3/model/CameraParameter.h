#pragma once

#include "match3/model/BoardArea.h"
#include "match3/model/Parameter.h"

namespace Gildrake
{

/// Both ends inclusive.
struct MinMax
{
    DESCRIBE_RECORD(MinMax, min, max)
    int min = 0, max = 0;

    MinMax() = default;
    MinMax(int min, int max) : min(min), max(max) {}
    bool Contains(int value) const { return min <= value && value <= max; }
    bool operator==(const MinMax&) const = default;
};

/// A stage of a board that is larger than the screen: the cells that the camera shows, and what is to be done there. The missions
/// count in play, so a copy has copies of them.
struct CameraDetailParameter : Parameter
{
    PARAMETER(CameraDetailParameter, Parameter, initialX, initialY, x, y, cameraType, searchDirection, offset, missions)
    MinMax initialX, initialY; // as the level has them
    MinMax x, y; // columns and rows now
    CameraType cameraType{};
    SearchDirection searchDirection{};
    int offset = 0;
    std::vector<Ref<Mission>> missions;

    CameraDetailParameter();
    CameraDetailParameter(const CameraDetailParameter& other);
    CameraDetailParameter(CameraDetailParameter&&) noexcept;
    CameraDetailParameter& operator=(CameraDetailParameter other) noexcept;
    ~CameraDetailParameter() override;

    bool IsInsideCamera(const Tile& tile) const { return CreateBoardArea().IsInside(tile); }
    BoardArea CreateBoardArea() const { return {x.min, x.max, y.min, y.max}; }
};

struct CameraParameter : Parameter
{
    PARAMETER(CameraParameter, Parameter, cameraDetails)
    std::vector<CameraDetailParameter> cameraDetails;
};

}
