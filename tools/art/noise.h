/*
 * Fills a square table with smooth random values once, when a Noise is made, and then reads from
 * it at any place. Six grids of random numbers, from coarse to fine, are blended into the table.
 * Both the filling and the reading wrap around at the edges, so the pattern can be laid side by
 * side without a seam. The same seed gives the same table.
 */
#pragma once

#include <algorithm>
#include <cmath>
#include <vector>

#include "brush.h"

// Smooth noise on a square that repeats at its edges.
class Noise {
public:
    explicit Noise(uint32_t seed) : values(SIZE * SIZE) {
        Chance chance(seed);
        double total = 0;
        // Cells go 8, 16 ... 256 while weights go 32, 16 ... 1, which is 63 in total: the coarse
        // grids give the shape, the fine ones the grain.
        for (int cells = 8, weight = 32; cells <= 256; cells *= 2, weight /= 2) {
            std::vector<float> grid(static_cast<size_t>(cells) * cells);
            for (float& value : grid) value = static_cast<float>(chance.next());
            const int step = SIZE / cells;
            std::vector<float> ease(step);
            // The cosine is level at both ends, so no creases show along the grid.
            for (int i = 0; i < step; ++i) ease[i] = static_cast<float>((1 - std::cos(M_PI * i / step)) / 2);
            for (int y = 0; y < SIZE; ++y) {
                const float* upper = &grid[static_cast<size_t>(y / step) * cells];
                const float* lower = &grid[static_cast<size_t>((y / step + 1) % cells) * cells];
                const float down = ease[y % step];
                for (int x = 0; x < SIZE; ++x) {
                    const int left = x / step, right = (left + 1) % cells;
                    const float a = upper[left] + (upper[right] - upper[left]) * ease[x % step];
                    const float c = lower[left] + (lower[right] - lower[left]) * ease[x % step];
                    values[static_cast<size_t>(y) * SIZE + x] +=
                        static_cast<float>(weight) * (a + (c - a) * down);
                }
            }
            total += weight;
        }
        for (float& value : values)
            value = static_cast<float>(std::clamp((value / total - 0.5) * 1.7 + 0.5, 0.0, 1.0));
    }

    // The noise at a place, from 0 to 1.
    float at(float x, float y) const {
        const float fx = std::floor(x), fy = std::floor(y);
        // Flooring first makes places below zero work: -0.25 lies between 511 and 0. The mask
        // needs SIZE to be a power of two.
        const int x0 = static_cast<int>(fx) & (SIZE - 1), y0 = static_cast<int>(fy) & (SIZE - 1);
        const int x1 = (x0 + 1) & (SIZE - 1), y1 = (y0 + 1) & (SIZE - 1);
        const float tx = x - fx, ty = y - fy;
        const float a = values[y0 * SIZE + x0] + (values[y0 * SIZE + x1] - values[y0 * SIZE + x0]) * tx;
        const float b = values[y1 * SIZE + x0] + (values[y1 * SIZE + x1] - values[y1 * SIZE + x0]) * tx;
        return a + (b - a) * ty;
    }

private:
    static constexpr int SIZE = 512;
    std::vector<float> values;
};
