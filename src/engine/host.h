// All that crosses between the host program and the library that it loads, which holds the engine (Qt with the
// application's view): one exported function that returns a table of C functions. Values travel as bytes,
// which codec/Value.h describes. Every function and every callback runs on the host's user-interface thread.
#pragma once

#include <stdbool.h>
#include <stddef.h>
#include <stdint.h>

#ifdef __cplusplus
extern "C" {
#endif

#define TAVU_HOST_VERSION 1u
#define TAVU_HOST_FUNCTION "tavu_host_table"

typedef struct TavuView TavuView;

// What the program was started with. Paths and arguments are UTF-8 and are copied by createView.
typedef struct TavuProject {
    const char *dataFolder; // holds assets/ and this library
    int argumentCount;
    const char *const *arguments;
} TavuProject;

// The answer to one call: an encoded envelope (codec/MethodCall.h), or no bytes where nobody answered.
typedef void (*TavuReply)(void *context, const uint8_t *envelope, size_t size);

// Serves the calls of one channel. It calls `reply` exactly once, now or later.
typedef void (*TavuHandler)(void *context, const uint8_t *call, size_t size, TavuReply reply, void *replyContext);

typedef struct TavuHostTable {
    uint32_t version;

    // Starts the engine and makes its view: in `parent` (an HWND), with the size in physical pixels, or without one as
    // a window of its own, with the size in logical pixels, the title `name`, and hidden until the host shows it. Null
    // when the view can't be made.
    TavuView *(*createView)(const TavuProject *project, void *parent, int width, int height, const char *name);
    void (*destroyView)(TavuView *view);

    // The view's own window: an HWND on Windows, else the QWindow.
    void *(*nativeWindow)(TavuView *view);

    // Asks for a frame, also while the window is hidden.
    void (*redraw)(TavuView *view);

    // Calls back once, after the next frame.
    void (*onNextFrame)(TavuView *view, void (*callback)(void *context), void *context);

    // Shows the view a message that the host's top-level window got. True when the host must not handle it, too;
    // *result is then the answer to the message.
    bool (*windowMessage)(TavuView *view, void *window, uint32_t message, uintptr_t wParam, intptr_t lParam,
                          intptr_t *result);

    // The system's fonts have changed.
    void (*reloadFonts)(TavuView *view);

    // The host's side of the method channels.
    void (*serveChannel)(TavuView *view, const char *channel, TavuHandler handler, void *context);
    void (*callMethod)(TavuView *view, const char *channel, const uint8_t *call, size_t size, TavuReply reply,
                       void *replyContext); // reply may be null
} TavuHostTable;

// Null when the library doesn't speak the asked version.
typedef const TavuHostTable *(*TavuHostFunction)(uint32_t version);

#ifdef __cplusplus
}
#endif
