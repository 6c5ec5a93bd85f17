// Part of builds with sanitizers: a report at the end of a program can't say that memory is the
// graphics driver's own once that has been unloaded.
extern "C" int dlclose(void*) noexcept {
    return 0;
}
