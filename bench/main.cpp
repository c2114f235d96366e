#include "engine/base/error.h"

#include <benchmark/benchmark.h>

int main(int count, char** words) {
    benchmark::Initialize(&count, words);
    if (benchmark::ReportUnrecognizedArguments(count, words)) return 2;
    benchmark::RunSpecifiedBenchmarks();
    // What went wrong on the way stands in the log.
    return takeFaults().empty() ? 0 : 1;
}
