#include "engine/base/error.h"
#include "tests/support/faults.h"
#include "tests/support/field_names.h"
#include "tests/support/player.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <iostream>

// Faults that were taken and that no test has expected yet.
static std::vector<std::string>& faultsSoFar() {
    static std::vector<std::string> faults;
    for (std::string& fault : takeFaults()) faults.push_back(std::move(fault));
    return faults;
}

void expectFault(std::string_view text) {
    auto holds = [&](const std::string& fault) { return fault.find(text) != std::string::npos; };
    EXPECT_GT(std::erase_if(faultsSoFar(), holds), 0u) << "nothing went wrong with: " << text;
}

void expectAnyFaults() {
    faultsSoFar().clear();
}

class FaultsFail : public testing::EmptyTestEventListener {
    void OnTestEnd(const testing::TestInfo&) override {
        for (const std::string& fault : std::exchange(faultsSoFar(), {})) ADD_FAILURE() << fault;
    }
};

// The folder for temporary files, of each test program its own: others run beside it, also for other users.
class OwnFolder {
public:
    OwnFolder() { setenv("TMPDIR", path.c_str(), 1); }
    ~OwnFolder() {
        std::error_code ignored;
        std::filesystem::remove_all(path, ignored);
    }

private:
    const std::string path = newFolder();
};

// The main of every test.
int main(int count, char** words) {
    const OwnFolder folder;
    testing::InitGoogleTest(&count, words);
    testing::UnitTest::GetInstance()->listeners().Append(new FaultsFail);
    watchFieldNames();
    int result = RUN_ALL_TESTS();
    for (const std::string& fault : faultsSoFar()) {
        std::cerr << "after the last test: " << fault << "\n";
        result = 1;
    }
    return result;
}
