// SDL copies the names of the standard loudspeaker and microphone, and crashes when the sound server has neither any
// more. So its question to the server passes this function, which stands in the program itself and is found before the
// one in the server's library. SDL gets empty names then.
#include <pulse/introspect.h>

#include <dlfcn.h>

namespace {

struct Question {
    pa_server_info_cb_t answer;
    void *asker;
};

void passOn(pa_context *context, const pa_server_info *info, void *data)
{
    const auto *question = static_cast<Question *>(data);
    if (info) {
        pa_server_info named = *info;
        named.default_sink_name = info->default_sink_name ? info->default_sink_name : "";
        named.default_source_name = info->default_source_name ? info->default_source_name : "";
        question->answer(context, &named, question->asker);
    } else {
        question->answer(context, info, question->asker);
    }
    delete question;
}

} // namespace

extern "C" __attribute__((visibility("default"))) pa_operation *
pa_context_get_server_info(pa_context *context, pa_server_info_cb_t answer, void *asker)
{
    static const auto ask = reinterpret_cast<decltype(&pa_context_get_server_info)>(
        dlsym(dlopen("libpulse.so.0", RTLD_LAZY | RTLD_NOLOAD), "pa_context_get_server_info"));
    return ask(context, passOn, new Question{answer, asker});
}
