/*
 * Mixes sounds into a left and a right channel, adds the echo of a hall and encodes the result as
 * WAV or Ogg Vorbis. A tape grows with what is added, unless it is a circle: then its length is
 * fixed and what runs over the end goes on at the start. Sounds come first, then the hall, then
 * the encoding, which scales by the loudest sample it finds.
 */
#include "tape.h"

#include <vorbis/vorbisenc.h>

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <stdexcept>

Tape::Tape(double seconds, bool circle)
    : circle(circle), left(static_cast<size_t>(seconds * RATE)), right(static_cast<size_t>(seconds * RATE)) {}

void Tape::add(double at, const std::vector<float>& sound, double volume, double pan) {
    // `at` must not be negative, and a circle needs at least one sample for the remainder below.
    const size_t from = static_cast<size_t>(at * RATE);
    if (!circle && from + sound.size() > left.size()) {
        left.resize(from + sound.size());
        right.resize(from + sound.size());
    }
    // A pan of -0.7 gives 1.42 on the left and 0.58 on the right. The two always add up to twice
    // the volume, so the mean that wav takes doesn't depend on the pan.
    const float toLeft = static_cast<float>(volume * (1 - pan * 0.6)),
                toRight = static_cast<float>(volume * (1 + pan * 0.6));
    size_t place = from % left.size();
    for (const float value : sound) {
        left[place] += value * toLeft;
        right[place] += value * toRight;
        if (++place == left.size()) place = 0;
    }
}

void Tape::hall(double amount) {
    for (std::vector<float>* channel : {&left, &right}) {
        std::vector<float>& dry = *channel;
        if (dry.empty()) continue;
        // A circle is begun early, so that its beginning hears the end.
        const size_t length = dry.size(), early = circle ? std::min<size_t>(length, 3 * RATE) : 0;
        std::vector<float> wet(length);
        // Four loops of different lengths keep the echoes from falling together, and those on the
        // right are 7 percent longer, so the sides differ.
        for (double delay : {0.0297, 0.0371, 0.0411, 0.0437}) {
            std::vector<float> loop(static_cast<size_t>(delay * (channel == &left ? 1 : 1.07) * RATE));
            size_t place = early > 0 ? length - early : 0, echo = 0;
            float soft = 0;
            for (size_t i = 0; i < early + length; ++i) {
                const float out = loop[echo];
                // Takes the edge off each round, so the echo grows duller as it returns. The
                // factor of 0.8 below is what makes it die away.
                soft += 0.5f * (out - soft);
                loop[echo] = dry[place] + soft * 0.8f;
                if (i >= early) wet[place] += out * 0.25f;
                if (++place == length) place = 0;
                if (++echo == loop.size()) echo = 0;
            }
        }
        // Added only now, since all four loops have to read the dry sound. The length stays, so
        // without a circle the echo ends with the tape.
        for (size_t i = 0; i < length; ++i) dry[i] += wet[i] * static_cast<float>(amount);
    }
}

float Tape::loudest() const {
    // Not zero, so that a silent tape can be divided by it.
    float most = 0.0001f;
    for (size_t i = 0; i < left.size(); ++i) most = std::max({most, std::abs(left[i]), std::abs(right[i])});
    return most;
}

std::string Tape::wav(double volume) const {
    // The loudest sample comes to 32000 at volume 1, within the 32767 that 16 bits hold.
    const float gain = static_cast<float>(volume) * 32000 / loudest();
    std::string data;
    auto number = [&](uint32_t value, int bytes) {
        // Lowest byte first, as WAV wants it: 300 in two bytes is 44, 1.
        for (int i = 0; i < bytes; ++i) data += static_cast<char>(value >> (8 * i) & 255);
    };
    const uint32_t size = static_cast<uint32_t>(left.size()) * 2;
    data += "RIFF";
    // What follows this field: 4 bytes of WAVE, 24 of format, 8 before the data, and the samples.
    number(36 + size, 4);
    data += "WAVEfmt ";
    number(16, 4);
    // Plain PCM, then one channel: both sides are mixed into one below.
    number(1, 2);
    number(1, 2);
    number(RATE, 4);
    number(RATE * 2, 4);
    number(2, 2);
    number(16, 2);
    data += "data";
    number(size, 4);
    for (size_t i = 0; i < left.size(); ++i)
        number(static_cast<uint32_t>(static_cast<int32_t>((left[i] + right[i]) / 2 * gain)) & 0xffff, 2);
    return data;
}

std::string Tape::ogg(double volume) const {
    const float gain = static_cast<float>(volume) / loudest();
    std::string data;
    vorbis_info info;
    vorbis_info_init(&info);
    if (vorbis_encode_init_vbr(&info, 2, RATE, 0.4f) != 0) throw std::runtime_error("Vorbis can't encode");
    vorbis_comment comment;
    vorbis_comment_init(&comment);
    vorbis_dsp_state encoder;
    vorbis_analysis_init(&encoder, &info);
    vorbis_block block;
    vorbis_block_init(&encoder, &block);
    ogg_stream_state stream;
    ogg_stream_init(&stream, 1);
    // With pageout only pages that are full enough are written; flush also forces out one that
    // isn't.
    const auto write = [&](auto nextPage) {
        for (ogg_page page; nextPage(&stream, &page) != 0;) {
            data.append(reinterpret_cast<char*>(page.header), static_cast<size_t>(page.header_len));
            data.append(reinterpret_cast<char*>(page.body), static_cast<size_t>(page.body_len));
        }
    };
    ogg_packet packets[3];
    vorbis_analysis_headerout(&encoder, &comment, &packets[0], &packets[1], &packets[2]);
    for (ogg_packet& packet : packets) ogg_stream_packetin(&stream, &packet);
    // Vorbis wants its sound to begin on a new page after the three headers.
    write(ogg_stream_flush);
    constexpr size_t STEP = 4096;
    for (size_t at = 0;; at += STEP) {
        // Nothing more is how the encoder learns of the end.
        const size_t count = at < left.size() ? std::min(STEP, left.size() - at) : 0;
        float** channels = vorbis_analysis_buffer(&encoder, STEP);
        for (size_t i = 0; i < count; ++i) {
            channels[0][i] = left[at + i] * gain;
            channels[1][i] = right[at + i] * gain;
        }
        vorbis_analysis_wrote(&encoder, static_cast<int>(count));
        while (vorbis_analysis_blockout(&encoder, &block) == 1) {
            vorbis_analysis(&block, nullptr);
            vorbis_bitrate_addblock(&block);
            for (ogg_packet packet; vorbis_bitrate_flushpacket(&encoder, &packet) != 0;)
                ogg_stream_packetin(&stream, &packet);
            write(ogg_stream_pageout);
        }
        // Leaves only after the empty round, in which the encoder gave out its last blocks.
        if (count == 0) break;
    }
    write(ogg_stream_flush);
    // Cleared in reverse order: the encoder refers to `info`, which therefore goes last.
    ogg_stream_clear(&stream);
    vorbis_block_clear(&block);
    vorbis_dsp_clear(&encoder);
    vorbis_comment_clear(&comment);
    vorbis_info_clear(&info);
    return data;
}
