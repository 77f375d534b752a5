#pragma once

#include "engine/drawing/Picture.h"

namespace Engine
{

class Camera;
class Texture;

/// Draws what all cameras see. It runs while there is a window; nothing else needs it.
class Device
{
public:
    static bool Start(); // on the window's context; false, and said why, when that cannot draw
    static void Stop();
    static bool IsRunning();

    static void DrawChanges(); // draws the frame unless it would look as the one before did
    static void Invalidate(); // the window has lost its picture
    static void Finish(); // waits until all is drawn
    static Picture ReadFrame(); // as the window shows it now, also one that is minimized
    static Picture Shoot(Camera& camera, int width, int height);

    struct Figures
    {
        bool isDrawn = false;
        int drawCalls = 0, quads = 0;
        double collecting = 0, drawing = 0;
    }; // the last frame's; in seconds
    static const Figures& LastFrame();

    static bool HasChanged(const Texture& texture);
    static void Bind(const Texture& texture);
    static void Forget(unsigned texture);
    /// Makes the texture one of this size that only the device draws on; its own pixels stay unseen. Returns the device's number for it.
    static unsigned DrawOn(const Texture& texture, int width, int height);
};

}
