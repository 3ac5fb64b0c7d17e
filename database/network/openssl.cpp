#include "database/network/openssl.h"

#include <dlfcn.h>
#include <optional>
#include <string>

namespace database {

static std::optional<OpenSSL> load()
{
    const std::string file = "libssl.so." + std::to_string(OPENSSL_SHLIB_VERSION);
    void* const library = ::dlopen(file.c_str(), RTLD_NOW);
    if (!library)
        return {};
    OpenSSL calls;
    bool whole = true;
    const auto find = [&]<class Call>(Call& call, const char* name) {
        call = reinterpret_cast<Call>(::dlsym(library, name));
        whole = whole && call;
    };
#define NORVO_FIND(name) find(calls.name, #name);
    NORVO_OPENSSL_CALLS(NORVO_FIND)
#undef NORVO_FIND
    return whole ? std::optional(calls) : std::nullopt;
}

const OpenSSL* openssl()
{
    static const std::optional<OpenSSL> calls = load();
    return calls ? &*calls : nullptr;
}

}
