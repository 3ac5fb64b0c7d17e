// The cards that a job passed over, to be named at its end.
#pragma once

#include <set>
#include <string>
#include <string_view>

namespace norvo {

class SomeCodes {
public:
    void add(std::string code) { codes.insert(std::move(code)); }
    bool empty() const { return codes.empty(); }
    // " What: A, B, C." with a blank before it, and of many only the first; nothing without any.
    std::string sentence(std::string_view what) const;

private:
    std::set<std::string> codes;
};

}
