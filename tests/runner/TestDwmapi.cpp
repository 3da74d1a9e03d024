// Replaces the system's library, and tells which attributes the program sets on its window.
#include <map>
#include <windows.h>

namespace {
std::map<DWORD, DWORD> attributes;
}

extern "C" __declspec(dllexport) HRESULT WINAPI DwmSetWindowAttribute(HWND, DWORD attribute, const void *value, DWORD)
{
    attributes[attribute] = *static_cast<const DWORD *>(value);
    return S_OK;
}

extern "C" __declspec(dllexport) HRESULT WINAPI DwmGetWindowAttribute(HWND, DWORD attribute, void *value, DWORD)
{
    auto found = attributes.find(attribute);
    if (found == attributes.end())
        return E_INVALIDARG;
    *static_cast<DWORD *>(value) = found->second;
    return S_OK;
}
