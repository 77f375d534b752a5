/*
 * Draws a sprite or a plain rectangle into the place that Bounds gives, whole, sliced, tiled or
 * filled in part. Draw mirrors the painter's space if needed and then picks the way by mode.
 * DrawFilled hands over to DrawSliced or DrawClock where a simple cut-out is not enough.
 */
#include "engine/drawing/Image.h"

#include "engine/drawing/Painter.h"

namespace Engine
{

REGISTER(Image)

void Image::SetNativeSize()
{
    if (!sprite) return;
    GetNode().SetSize(sprite->Size());
    GetNode().SetPivot(sprite->Pivot());
}

Rect Image::Bounds() const
{
    const Rect rect = GetNode().LocalRect();
    if (!sprite) return rect;
    const Vector2 own = sprite->Size();
    // A node without a size takes the sprite's, shifted so that the pivot lies at the node's
    // origin.
    if (rect.width == 0 && rect.height == 0) return {-own.x * sprite->Pivot().x, -own.y * sprite->Pivot().y, own.x, own.y};
    if (!keepAspect || own.x <= 0 || own.y <= 0) return rect;
    // The tighter direction decides: a sprite of 200 by 100 in a square of 100 gets the scale 0.5
    // and stands centred as 100 by 50.
    const float scale = std::min(rect.width / own.x, rect.height / own.y);
    return {rect.Center().x - own.x * scale / 2, rect.Center().y - own.y * scale / 2, own.x * scale, own.y * scale};
}

void Image::Draw(Painter& painter)
{
    const Rect place = Bounds();
    if (flipX || flipY)
    {
        const Vector2 center = place.Center();
        const float x = flipX ? -1 : 1, y = flipY ? -1 : 1;
        // Mirrors about the centre of the place, not the node's origin: with the centre at 50, an
        // x of 20 goes to 80.
        painter.SetSpace(painter.Space() * Matrix{{x, 0, 0}, {0, y, 0}, {0, 0, 1}, {center.x * (1 - x), center.y * (1 - y)}});
    }
    if (mode == ImageMode::Filled) DrawFilled(painter, place);
    else if (!sprite) painter.Draw(place);
    else if (mode == ImageMode::Sliced && sprite->Borders() != Border()) DrawSliced(painter, place, place);
    else if (mode == ImageMode::Tiled) DrawTiled(painter, place);
    else painter.Draw(*sprite, place);
}

// Lays out nine cells over the whole place but draws only what lies in shown, so a partly filled
// image keeps its borders where they are.
void Image::DrawSliced(Painter& painter, const Rect& place, const Rect& shown) const
{
    const Border& border = sprite->Borders();
    const Vector2 own = sprite->Size();
    // where there is no room for the borders, they shrink together
    const float shrink = std::min(
        {1.f, place.width / std::max(border.left + border.right, 1e-3f), place.height / std::max(border.bottom + border.top, 1e-3f)});
    const float x[] = {place.x, place.x + border.left * shrink, place.Right() - border.right * shrink, place.Right()};
    const float y[] = {place.y, place.y + border.bottom * shrink, place.Top() - border.top * shrink, place.Top()};
    const float u[] = {0, border.left / own.x, 1 - border.right / own.x, 1}, v[] = {0, border.bottom / own.y, 1 - border.top / own.y, 1};
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column)
        {
            const float left = std::max(x[column], shown.x), right = std::min(x[column + 1], shown.Right());
            const float bottom = std::max(y[row], shown.y), top = std::min(y[row + 1], shown.Top());
            // This also skips cells without width or height, which would make the divisions below
            // divide by zero.
            if (right <= left || top <= bottom) continue;
            const float across = (u[column + 1] - u[column]) / (x[column + 1] - x[column]),
                        up = (v[row + 1] - v[row]) / (y[row + 1] - y[row]);
            painter.Draw(
                *sprite, {left, bottom, right - left, top - bottom},
                {u[column] + (left - x[column]) * across, v[row] + (bottom - y[row]) * up, (right - left) * across, (top - bottom) * up});
        }
}

void Image::DrawTiled(Painter& painter, const Rect& place) const
{
    const Vector2 own = sprite->Size();
    constexpr float most = 200; // in each direction
    // Tiles grow where more than 200 would be needed: a sprite 2 wide on a place 1000 wide gets
    // tiles of 5.
    const Vector2 tile{std::max(own.x, place.width / most), std::max(own.y, place.height / most)};
    for (float y = 0; y < place.height; y += tile.y)
        for (float x = 0; x < place.width; x += tile.x)
        {
            // The last tile is cut, not squeezed: on 250 with tiles of 100 it is 50 wide and shows
            // half of the sprite.
            const float width = std::min(tile.x, place.width - x), height = std::min(tile.y, place.height - y);
            painter.Draw(*sprite, {place.x + x, place.y + y, width, height}, {0, 0, width / tile.x, height / tile.y});
        }
}

void Image::DrawFilled(Painter& painter, const Rect& place) const
{
    const float share = std::clamp(fill, 0.f, 1.f);
    if (share == 0) return;
    if (fillFrom == FillFrom::Clockwise || fillFrom == FillFrom::CounterClockwise)
    {
        DrawClock(painter, place);
        return;
    }
    Rect part{0, 0, 1, 1};
    if (fillFrom == FillFrom::Left || fillFrom == FillFrom::Right) part.width = share;
    else part.height = share;
    // Right and Top keep the far end: a share of 0.25 from the right shows the sprite from 0.75 to
    // 1.
    if (fillFrom == FillFrom::Right) part.x = 1 - share;
    if (fillFrom == FillFrom::Top) part.y = 1 - share;
    const Rect filled{place.x + place.width * part.x, place.y + place.height * part.y, place.width * part.width,
                      place.height * part.height};
    if (sprite && sprite->Borders() != Border()) DrawSliced(painter, place, filled);
    else if (sprite) painter.Draw(*sprite, filled, part);
    else painter.Draw(filled);
}

// Covers the round with up to four quads, one for each quarter, that all start at the centre.
void Image::DrawClock(Painter& painter, const Rect& place) const
{
    const float end = std::clamp(fill, 0.f, 1.f) * 8; // eighths of the round, so that the corners lie at 1, 3, 5 and 7
    if (sprite) painter.Prepare(*sprite, place.width / sprite->Size().x);
    const Rect all = sprite ? sprite->Part() : Rect();
    const auto corner = [&](float eighth) -> Painter::Corner
    {
        // A negative eighth means the centre. Others are angles from the top, stretched to the
        // edge of the square: eighth 1 has sine and cosine 0.707, so its reach of 0.707 leads to
        // the corner at 1, 1.
        Vector2 at{0.5f, 0.5f};
        if (eighth >= 0)
        {
            const float angle = eighth * Pi / 4, x = std::sin(angle), y = std::cos(angle),
                        reach = 0.5f / std::max(std::abs(x), std::abs(y));
            at = {0.5f + (fillFrom == FillFrom::Clockwise ? x : -x) * reach, 0.5f + y * reach};
        }
        return {{place.x + place.width * at.x, place.y + place.height * at.y}, {all.x + all.width * at.x, all.y + all.height * at.y}, {}};
    };
    for (float from = 0; from < end; from += 2)
    {
        // A fill of 0.3 ends at 2.4. The second quad then goes from 2 to 2.4, and its last two
        // corners coincide, which leaves a triangle.
        const float to = std::min(from + 2, end);
        painter.Draw(sprite ? sprite->From() : Surface(), {corner(-1), corner(from), corner(std::min(from + 1, to)), corner(to)});
    }
}

}
