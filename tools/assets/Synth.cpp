/*
 * Turns a recipe into stereo samples, in two stages. Render reads line by line: a play line is
 * mixed into the sound at once, while voices, parts and the song's order are collected and become
 * tones after the last line. Both ways end in AddTone, which adds to what the buffers hold, so
 * tones may overlap. Echoes and then the room work on the finished mix, one side at a time. The
 * cut or the closing of the loop comes last, because the tails that echoes and room append have to
 * be in it.
 */
#include "tools/assets/Synth.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdint>
#include <map>
#include <sstream>
#include <stdexcept>

namespace
{

constexpr float twoPi = 6.2831853f;

/// A value that may glide: "880>1320".
struct Glide
{
    float from = 0, to = 0;
    float At(float t) const
    {
        if (from == to) return from;
        // Between two positive values it moves by ratio, so equal times give equal musical steps:
        // 880>1320 is at about 1078 halfway, not at 1100. A ratio is no use with zero or a
        // negative value, so then the way is straight.
        return from > 0 && to > 0 ? from * std::pow(to / from, t) : from + (to - from) * t;
    }
};

struct Tone
{
    std::string kind = "sine";
    Glide pitch{440, 440}, lowpass;
    // Times are in seconds. Pan goes from -1, left, to 1, right. Vibrato is a share of the pitch:
    // 0.01 swings it by one percent either way. A decay above 0 takes the place of release.
    float at = 0, length = 0.1f, volume = 0.5f, attack = 0.004f, decay = 0, release = 0.03f, pan = 0, vibrato = 0;
};

struct Note
{
    // In beats from the beginning of the part; Render turns them into seconds once the tempo is
    // settled.
    float at, length, pitch;
    // Points into Render's map of voices, whose entries keep their address as others are added. A
    // later voice line of the same name therefore also changes notes already read.
    const Tone* voice;
};
struct Part
{
    // How far on the next part begins. Notes may reach beyond it.
    float beats = 0;
    std::vector<Note> notes;
};

float ReadNumber(const std::string& word)
{
    float value = 0;
    const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), value);
    // The whole word has to be a number: "0.5s" throws, and so does an empty word, which is how a
    // missing value shows itself.
    if (error != std::errc() || end != word.data() + word.size()) throw std::runtime_error("no number: " + word);
    return value;
}

float ReadPitch(const std::string& word)
{
    static const std::map<char, int> steps = {{'C', 0}, {'D', 2}, {'E', 4}, {'F', 5}, {'G', 7}, {'A', 9}, {'B', 11}};
    // A word that doesn't begin with a capital from A to G is read as a frequency. The blank
    // stands in for an empty word, so that this too ends in ReadNumber and throws.
    const auto step = steps.find(word.empty() ? ' ' : word[0]);
    if (step == steps.end()) return ReadNumber(word);
    size_t next = 1;
    int half = step->second;
    if (word.size() > next && word[next] == '#') ++half, ++next;
    else if (word.size() > next && word[next] == 'b') --half, ++next;
    // Counts octaves from A4, which is 440 and lies 9 half steps above C4. C5 gives 2^(1 - 9/12),
    // so 523.25. Cb4 has half at -1 and comes out as B3 without a special case.
    return 440 * std::pow(2.f, (ReadNumber(word.substr(next)) - 4) + float(half - 9) / 12);
}

Glide ReadGlide(const std::string& word, float (*read)(const std::string&))
{
    const size_t arrow = word.find('>');
    const float from = read(word.substr(0, arrow));
    // Without an arrow, substr above took the whole word, and both ends are equal. With one, both
    // sides must be there: "880>" throws.
    return {from, arrow == word.npos ? from : read(word.substr(arrow + 1))};
}

void ReadSettings(std::istringstream& words, Tone& tone)
{
    std::string name, value;
    // Takes pairs of name and value to the end of the line. What isn't named keeps the value that
    // the tone came with; of a repeated name the last counts.
    while (words >> name)
    {
        if (!(words >> value)) throw std::runtime_error("nothing follows " + name);
        if (name == "lowpass") tone.lowpass = ReadGlide(value, ReadNumber);
        else if (name == "at") tone.at = ReadNumber(value);
        else if (name == "for") tone.length = ReadNumber(value);
        else if (name == "volume") tone.volume = ReadNumber(value);
        else if (name == "attack") tone.attack = ReadNumber(value);
        else if (name == "decay") tone.decay = ReadNumber(value);
        else if (name == "release") tone.release = ReadNumber(value);
        else if (name == "pan") tone.pan = ReadNumber(value);
        else if (name == "vibrato") tone.vibrato = ReadNumber(value);
        else throw std::runtime_error("unknown: " + name);
    }
}

enum class Wave { Sine, Triangle, Square, Saw, Noise, Bell, Pluck, Marimba, Pad, Kick };

// Looked up once per tone, so that the loop over the samples switches on an enum and compares no
// strings.
Wave WaveOf(const std::string& kind)
{
    static const std::map<std::string, Wave> waves = {
        {"sine", Wave::Sine}, {"triangle", Wave::Triangle}, {"square", Wave::Square},   {"saw", Wave::Saw}, {"noise", Wave::Noise},
        {"bell", Wave::Bell}, {"pluck", Wave::Pluck},       {"marimba", Wave::Marimba}, {"pad", Wave::Pad}, {"kick", Wave::Kick}};
    const auto found = waves.find(kind);
    if (found == waves.end()) throw std::runtime_error("there is no tone " + kind);
    return found->second;
}

void AddTone(Sound& sound, const Tone& tone)
{
    const Wave wave = WaveOf(tone.kind);
    const bool rings = tone.decay > 0; // it dies away by itself, beyond its length
    // After five decays exp(-5) leaves less than one percent. A decay of 0.5 with a length of 0.1
    // thus runs for 2.5 seconds.
    const float whole = rings ? std::max(tone.length, tone.decay * 5) : tone.length + tone.release;
    const size_t first = size_t(std::max(tone.at, 0.f) * Sound::Rate), count = size_t(whole * Sound::Rate);
    // The buffers grow together and only when needed. New samples are zero, so that the tone can
    // simply be added to them.
    if (sound.left.size() < first + count)
    {
        sound.left.resize(first + count);
        sound.right.resize(first + count);
    }

    // The pan walks a quarter circle, so the power of both sides together stays the same. In the
    // middle both gains are the volume itself, 0.707 * 1.414; at either end one side has 1.414
    // times the volume and the other nothing.
    const float leftGain = tone.volume * std::cos((tone.pan + 1) * twoPi / 8) * 1.414f,
                rightGain = tone.volume * std::sin((tone.pan + 1) * twoPi / 8) * 1.414f;
    // Depends on nothing but the first sample: a recipe sounds the same at each rendering, yet
    // noises that begin at different samples differ.
    uint32_t seed = 0x1234567u + uint32_t(first) * 2654435761u;
    const auto noise = [&]
    {
        // Unsigned arithmetic wraps around by definition; read as signed and divided by 2^31, the
        // result lies between -1 and 1.
        seed = seed * 1664525u + 1013904223u;
        return float(int32_t(seed)) / 2147483648.f;
    };
    std::vector<float> string; // of the pluck
    if (wave == Wave::Pluck)
    {
        // One round of the string is one period: 440 Hz gives 109 samples. It is fixed by the
        // pitch at the start, so a glide or vibrato doesn't bend a pluck. Two points are the least
        // that can be averaged.
        string.resize(std::max<size_t>(2, size_t(Sound::Rate / tone.pitch.from)));
        for (float& point : string) point = noise();
    }
    float phase = 0, low = 0, lower = 0;
    for (size_t i = 0; i < count; ++i)
    {
        // t is the progress of the glides and stays at 1 while the tone is released or rings on.
        // The lower bound keeps a length of 0 from dividing by zero.
        const float time = float(i) / Sound::Rate, t = std::min(time / std::max(tone.length, 1e-4f), 1.f);
        const float pitch = tone.pitch.At(t) * (tone.vibrato > 0 ? 1 + tone.vibrato * std::sin(time * twoPi * 5.5f) : 1);
        // Summed up from sample to sample, since time * pitch would make the wave jump when the
        // pitch moves. Taking off whole turns keeps the float precise in long tones.
        phase += pitch / Sound::Rate;
        phase -= std::floor(phase);
        const float angle = phase * twoPi;
        float value = 0;
        switch (wave)
        {
        case Wave::Sine: value = std::sin(angle); break;
        case Wave::Triangle: value = 4 * std::abs(phase - 0.5f) - 1; break;
        case Wave::Square: value = std::tanh(6 * std::sin(angle)) * 0.6f; break;
        case Wave::Saw: value = (1 - 2 * phase) * 0.6f; break;
        case Wave::Noise: value = noise(); break;
        // A second sine at 3.5 times the pitch bends the phase. Its strength of 2.2 falls quickly,
        // so the stroke is bright and what remains is nearly a plain sine.
        case Wave::Bell: value = std::sin(angle + 2.2f * std::exp(-time * 6) * std::sin(time * twoPi * pitch * 3.5f)); break;
        case Wave::Marimba:
            value =
                std::sin(angle) + 0.35f * std::exp(-time * 30) * std::sin(4 * angle) + 0.12f * std::exp(-time * 60) * std::sin(10 * angle);
            break;
        case Wave::Pad:
            value =
                (std::sin(angle) + 0.5f * std::sin(angle * 2 + std::sin(time * 2.1f)) + 0.3f * std::sin(time * twoPi * pitch * 1.004f)) *
                0.6f;
            break;
        // The added phase is 4.5 * (1 - exp(-40 * time)) turns, which is 180 Hz on top at the
        // start, falling away. A pitch of 50 begins at 230 Hz and is down to about 74 after 0.05
        // seconds.
        case Wave::Kick: value = std::sin(twoPi * (pitch * time + 60 * (1 - std::exp(-time * 40)) / 40 * 3)); break;
        // Each point becomes the mean of itself and its neighbour, a little weakened, so high
        // tones die first. This case has to stay last or get braces: a label after it would jump
        // past the reference's initialization, which C++ forbids.
        case Wave::Pluck:
            float& point = string[i % string.size()];
            value = point;
            point = (point + string[(i + 1) % string.size()]) * 0.498f;
            break;
        }

        if (tone.lowpass.from > 0)
        {
            // The two stages in a row fall off more steeply than one. The share stays between 0
            // and 1 for a positive frequency; 6000 Hz gives about 0.54.
            const float share = 1 - std::exp(-twoPi * tone.lowpass.At(t) / Sound::Rate);
            low += (value - low) * share;
            lower += (low - lower) * share;
            value = lower;
        }
        float loudness = std::min(time / std::max(tone.attack, 1e-4f), 1.f);
        if (rings) loudness *= std::exp(-time / tone.decay);
        else if (time > tone.length) loudness *= 1 - (time - tone.length) / tone.release;
        // Takes what is left after the decays down to nothing over 400 samples, as a sudden end
        // would click. Written as a sum because count - 400 would wrap around in a short tone.
        if (rings && i + 400 > count) loudness *= float(count - i) / 400;
        sound.left[first + i] += value * loudness * leftGain;
        sound.right[first + i] += value * loudness * rightGain;
    }
}

void AddEcho(std::vector<float>& side, float after, float share)
{
    const size_t step = size_t(after * Sound::Rate);
    // A step of 0 would make a sample its own echo, and a share of 1 or more would not fade and
    // has no usable logarithm below.
    if (step == 0 || share <= 0 || share >= 1) throw std::runtime_error("an echo comes later and softer");
    // Repeats until less than 2 percent is left: a share of 0.3 needs 3.25, so 4, and the side
    // grows by four steps.
    const size_t times = size_t(std::ceil(std::log(0.02f) / std::log(share)));
    side.resize(side.size() + step * times);
    // Has to run forwards: side[i - step] already holds its own echoes, so one pass yields the
    // whole series.
    for (size_t i = step; i < side.size(); ++i) side[i] += side[i - step] * share;
}

/// Four combs and two passes, a little apart on both sides.
void AddRoom(std::vector<float>& side, float share, size_t spread)
{
    const std::vector<float> dry = side;
    // Half a second more than the input, for the room to ring out.
    std::vector<float> wet(side.size() + Sound::Rate / 2);
    for (const size_t delay : {1695u, 1760u, 1623u, 1548u})
    {
        // The length of the line is its delay. The spread makes it longer on one side, so that
        // left and right don't echo alike.
        std::vector<float> line(delay + spread);
        float damped = 0;
        for (size_t i = 0; i < wet.size(); ++i)
        {
            float& point = line[i % line.size()];
            wet[i] += point * 0.25f;
            // Smooths what goes round, so high tones fade sooner than low ones. The factor 0.72
            // below is under 1, which lets the room die away.
            damped += (point - damped) * 0.6f;
            point = (i < dry.size() ? dry[i] : 0) + damped * 0.72f;
        }
    }
    for (const size_t delay : {245u, 605u})
    {
        // These work in place and one after the other, the second on the output of the first, and
        // fill the gaps between the echoes of the combs.
        std::vector<float> line(delay + spread);
        size_t at = 0;
        for (float& value : wet)
        {
            float& point = line[at++ % line.size()];
            const float out = point - value * 0.5f;
            point = value + point * 0.5f;
            value = out;
        }
    }
    side.resize(wet.size());
    // A share of 0.2 keeps 0.92 of the dry sound and adds 0.2 of the room.
    for (size_t i = 0; i < side.size(); ++i) side[i] = side[i] * (1 - share * 0.4f) + wet[i] * share;
}

}

Sound Render(std::string_view recipe)
{
    Sound sound;
    std::map<std::string, Tone> voices;
    std::map<std::string, Part> parts;
    std::vector<std::string> song;
    // The part that instrument lines go to. While it is null, an instrument's line ends as
    // unknown.
    Part* part = nullptr;
    float length = 0, tempo = 0, room = 0;
    std::vector<std::pair<float, float>> echoes;

    std::istringstream lines{std::string(recipe)};
    std::string line;
    for (int number = 1; std::getline(lines, line); ++number)
    {
        line = line.substr(0, line.find("//"));
        std::istringstream words(line);
        std::string first, second;
        // Skipped lines still count, so that the number in an error matches the text.
        if (!(words >> first) || first[0] == '#') continue;
        try
        {
            if (first == "length")
            {
                words >> second;
                length = ReadNumber(second);
            }
            else if (first == "tempo")
            {
                words >> second;
                tempo = ReadNumber(second);
            }
            else if (first == "room")
            {
                words >> second;
                room = ReadNumber(second);
            }
            else if (first == "echo")
            {
                std::string share;
                words >> second >> share;
                echoes.emplace_back(ReadNumber(second), ReadNumber(share));
            }
            else if (first == "play")
            {
                Tone tone;
                words >> tone.kind;
                // Noise has no pitch, so the next word is already a setting.
                if (tone.kind != "noise")
                {
                    words >> second;
                    tone.pitch = ReadGlide(second, ReadPitch);
                }
                ReadSettings(words, tone);
                AddTone(sound, tone);
            }
            else if (first == "voice")
            {
                words >> second;
                Tone& tone = voices[second];
                words >> tone.kind;
                ReadSettings(words, tone);
            }
            else if (first == "part")
            {
                std::string beats;
                words >> second >> beats;
                // Naming a part again continues it: new notes join the former ones, and the beats
                // are replaced.
                part = &parts[second];
                part->beats = ReadNumber(beats);
            }
            else if (first == "song")
                while (words >> second) song.push_back(second);
            else if (const auto voice = voices.find(first); voice != voices.end() && part)
            {
                std::string pitches, beats;
                words >> second;
                float at = ReadNumber(second);
                // After "0 C5 0.5 E5 0.5 - 1 G5+E5 2" the notes begin at 0, 0.5 and, both
                // together, at 2. A rest adds no note but moves the time on.
                while (words >> pitches >> beats)
                {
                    const float duration = ReadNumber(beats);
                    std::istringstream chord(pitches);
                    for (std::string pitch; pitches != "-" && std::getline(chord, pitch, '+');)
                        part->notes.push_back({at, duration, pitch == "x" ? 60 : ReadPitch(pitch), &voice->second});
                    at += duration;
                }
            }
            else throw std::runtime_error("unknown: " + first);
        }
        catch (const std::runtime_error& error)
        {
            throw std::runtime_error("line " + std::to_string(number) + ": " + error.what());
        }
    }

    // Worked out after all lines, so one tempo holds for the whole song. Without a tempo a beat is
    // a second.
    const float beat = tempo > 0 ? 60 / tempo : 1;
    float begin = 0;
    for (const std::string& name : song)
    {
        const auto found = parts.find(name);
        if (found == parts.end()) throw std::runtime_error("there is no part " + name);
        for (const Note& note : found->second.notes)
        {
            // A copy, in which the note sets pitch, beginning and length. The rest stays as the
            // voice has it, with attack, decay and release in seconds at any tempo.
            Tone tone = *note.voice;
            tone.pitch = {note.pitch, note.pitch};
            tone.at = (begin + note.at) * beat;
            tone.length = note.length * beat * 0.95f;
            AddTone(sound, tone);
        }
        begin += found->second.beats;
    }
    for (const auto& [after, share] : echoes)
    {
        AddEcho(sound.left, after, share);
        AddEcho(sound.right, after, share);
    }
    if (room > 0)
    {
        AddRoom(sound.left, room, 0);
        AddRoom(sound.right, room, 25);
    }

    if (!song.empty())
    {
        // what rings on after the end is heard at the beginning, so that the loop has no seam
        const size_t end = size_t(begin * beat * Sound::Rate);
        for (std::vector<float>* side : {&sound.left, &sound.right})
        {
            // A song whose last notes end early is filled up with silence, so that the loop keeps
            // its full beats.
            side->resize(std::max(side->size(), end));
            // The remainder lets a tail longer than the loop go round several times. With an end
            // of 96000, sample 100000 is added to sample 4000.
            for (size_t i = end; i < side->size(); ++i) (*side)[(i - end) % end] += (*side)[i];
            side->resize(end);
        }
        sound.goesRound = true;
    }
    else if (length > 0)
        for (std::vector<float>* side : {&sound.left, &sound.right})
        {
            // Cuts, or fills up with silence. The fade then takes the last 600 samples, or all of
            // a shorter sound, down to exactly 0.
            side->resize(size_t(length * Sound::Rate));
            const size_t fade = std::min<size_t>(side->size(), 600);
            for (size_t i = 0; i < fade; ++i) (*side)[side->size() - 1 - i] *= float(i) / float(fade);
        }
    return sound;
}
