#pragma once

#include "engine/drawing/Mesh.h"

namespace Engine
{

/// Draws the pictures of mesh scenes, for the device.
class MeshPainter
{
public:
    /// Once a frame: whether the picture is to be drawn anew, since something has moved or since all rests now.
    static bool Update(MeshPicture& picture);
    /// Does so, if it is. Leaves the device's state as it found it, but for the buffer that is drawn into.
    static void Draw(MeshPicture& picture);
    static void Bind(const Mesh& mesh);
    static void Forget(const Mesh& mesh);
    static void Stop(); // what it made goes with the window's context
};

}
