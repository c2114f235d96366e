#include "engine/base/random.h"

#include <atomic>
#include <random>

static std::atomic<unsigned> seed = 0;

// Each thread has its own: a local server may live beside the client.
static std::mt19937& generator() {
    thread_local std::mt19937 own(seed ? seed.load() : std::random_device{}());
    return own;
}

int randomWhole(int least, int most) {
    return most > least ? std::uniform_int_distribution(least, most)(generator()) : least;
}

void repeatRandom(unsigned wanted) {
    seed = wanted;
    generator().seed(wanted);
}
