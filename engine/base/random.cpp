#include "engine/base/random.h"

#include <random>

int randomWhole(int least, int most) {
    static std::mt19937 generator(std::random_device{}());
    return std::uniform_int_distribution(least, most)(generator);
}
