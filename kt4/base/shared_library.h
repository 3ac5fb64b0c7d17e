// A library that is loaded with its first use: who doesn't need it pays nothing for it at the program's
// start.
//
//     struct Curl : SharedLibrary {
//         Curl() : SharedLibrary("libcurl.so.4") { }
//         LIBRARY_CALL(curl_easy_init) LIBRARY_CALL(curl_easy_cleanup)
//     };
//     static const Curl curl;       // stays loaded
//     if (curl.is_whole()) ...
#pragma once

#include <dlfcn.h>

class SharedLibrary {
public:
    bool is_whole() const { return whole; }  // it is installed and has all of these calls

protected:
    explicit SharedLibrary(const char* file)
        : library(::dlopen(file, RTLD_NOW))
        , whole(library)
    {
    }
    template <class Call> Call find(const char* name)
    {
        const auto call = library ? reinterpret_cast<Call>(::dlsym(library, name)) : nullptr;
        whole = whole && call;
        return call;
    }

private:
    void* const library;
    bool whole;
};

#define LIBRARY_CALL(name) const decltype(&::name) name = find<decltype(&::name)>(#name);
