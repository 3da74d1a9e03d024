/*
 * Trims the heap on Windows and glibc; with other C libraries the call does nothing.
 */
#include "FreeMemory.h"

#include <cstdlib>

#if defined(_WIN32)
#include <malloc.h>
#elif defined(__GLIBC__)
#include <malloc.h>
#endif

void giveBackFreeMemory()
{
#if defined(_WIN32)
    _heapmin();
#elif defined(__GLIBC__)
    malloc_trim(0);
#endif
}
