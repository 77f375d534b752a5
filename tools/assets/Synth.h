#pragma once

#include <string>
#include <string_view>
#include <vector>

/// Renders a sound or a piece of music from its recipe: a text of lines.
///
///     length 0.4                              cut here, with a short fade; else it ends with its last note
///     play sine 880>1320 at 0 for 0.1         a tone: a note (C5, F#4) or a frequency, which may glide
///          volume 0.5 attack 0.005 decay 0.12 pan -0.3
///     play noise lowpass 6000>800 ...         noise, or any tone, through a filter that may glide
///     echo 0.12 0.3                           again after so many seconds, that much softer each time
///     room 0.2                                how much of a small hall is heard
///
///     tempo 112                               from here on, times are in beats
///     voice lead marimba volume 0.4 decay 0.5 names an instrument
///     part A 16                               begins a part of so many beats
///     lead 0 C5 0.5 E5 0.5 - 1 G5+E5 2        an instrument's line: where it begins, then notes and their lengths
///     song A A B                              the parts in their order
///
/// Tones are sine, triangle, square, saw, noise, bell, pluck, marimba, pad and kick.
struct Sound
{
    static constexpr int Rate = 48000;
    std::vector<float> left, right;
    bool goesRound = false; // a song, whose end leads into its beginning
};

/// Throws std::runtime_error with the line.
Sound Render(std::string_view recipe);
