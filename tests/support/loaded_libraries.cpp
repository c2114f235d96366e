#ifdef __SANITIZE_ADDRESS__
// Libraries that were loaded stay: the search for lost memory can't name a graphics driver that has gone.
extern "C" int dlclose(void*) {
    return 0;
}
#endif
