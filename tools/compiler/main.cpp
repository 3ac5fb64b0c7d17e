// norvo-compile SOURCES SHARED GENERATED: makes of data/ the program's two data files and its C++ tables.
#include "tools/compiler/build.h"

#include <iostream>

int main(int count, char** arguments)
{
    if (count != 4) {
        std::cerr << "usage: norvo-compile SOURCES SHARED GENERATED\n";
        return 2;
    }
    const auto refusals = compiler::build({arguments[1], arguments[2], arguments[3]});
    for (const std::string& refusal : refusals)
        std::cerr << refusal << '\n';
    return refusals.empty() ? 0 : 1;
}
