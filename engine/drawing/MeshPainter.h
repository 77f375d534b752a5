#pragma once

#include "engine/drawing/Mesh.h"

namespace Engine
{

/// Draws the pictures of mesh scenes, for the device.
class MeshPainter
{
public:
    /// Once a frame: finds what has moved, and tells whether there is anything to draw anew.
    static bool Update(MeshPicture& picture);
    /// Does so, if there is. Leaves the device's state as it found it, but for the buffer that is drawn into, its viewport and its scissor.
    static void Draw(MeshPicture& picture);
    static void Bind(const Mesh& mesh);
    static void Forget(const Mesh& mesh);
    static void Stop(); // what it made goes with the window's context
};

}
