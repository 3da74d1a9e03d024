#include "EngineLibrary.h"

#include "DebugOutput.h"

#ifdef _WIN32
#include <windows.h>
#else
#include <dlfcn.h>
#endif

namespace runner {
namespace {

#ifdef _WIN32

std::filesystem::path programFile()
{
    std::wstring path(MAX_PATH, L'\0');
    for (;;) {
        DWORD size = GetModuleFileNameW(nullptr, path.data(), DWORD(path.size()));
        if (size < path.size())
            return path.substr(0, size);
        path.resize(path.size() * 2);
    }
}

void *hostFunction(const std::filesystem::path &dataFolder)
{
    // The library's own libraries are looked for beside it and beside the program. They must never come from the folder
    // that the program was started in: a link could have been opened from anywhere.
    HMODULE library = LoadLibraryExW((dataFolder / "app.dll").c_str(), nullptr,
                                     LOAD_LIBRARY_SEARCH_DLL_LOAD_DIR | LOAD_LIBRARY_SEARCH_DEFAULT_DIRS);
    if (!library)
        debugLine("TAVU: Could not load app.dll, error ", std::to_string(GetLastError()));
    return library ? reinterpret_cast<void *>(GetProcAddress(library, TAVU_HOST_FUNCTION)) : nullptr;
}

#else

std::filesystem::path programFile()
{
    return std::filesystem::read_symlink("/proc/self/exe");
}

void *hostFunction(const std::filesystem::path &dataFolder)
{
    void *library = dlopen((dataFolder / "app.so").c_str(), RTLD_NOW | RTLD_LOCAL);
    if (!library)
        debugLine("TAVU: Could not load the application: ", dlerror());
    return library ? dlsym(library, TAVU_HOST_FUNCTION) : nullptr;
}

#endif

} // namespace

std::filesystem::path dataFolder()
{
    return programFile().parent_path() / "data";
}

const TavuHostTable *loadEngine(const std::filesystem::path &dataFolder)
{
    auto table = reinterpret_cast<TavuHostFunction>(hostFunction(dataFolder));
    return table ? table(TAVU_HOST_VERSION) : nullptr;
}

} // namespace runner
