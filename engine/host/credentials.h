#pragma once

#include <map>
#include <memory>
#include <string>

// Passwords kept by key across launches, in the device's protected storage and nowhere else. Nothing of them
// ever reaches a log.
class Credentials {
public:
    virtual ~Credentials() = default;

    // The system's own storage. Where none is running, everything is forgotten when the client ends.
    static std::unique_ptr<Credentials> make();

    // The text under that key, or "".
    virtual std::string get(const std::string& key) = 0;
    // Keeps a text; an empty one clears the key.
    virtual void set(const std::string& key, const std::string& text) = 0;
    // Whether the storage has it, so that it will be there at the next launch.
    virtual bool isKept(const std::string& key) = 0;
};

// Keeps them in memory only, for tests.
class MemoryCredentials : public Credentials {
public:
    std::string get(const std::string& key) override { return values[key]; }
    void set(const std::string& key, const std::string& text) override { values[key] = text; }
    bool isKept(const std::string& key) override { return !values[key].empty(); }

private:
    std::map<std::string, std::string> values;
};
