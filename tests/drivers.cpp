// The graphics driver keeps what it made until the process ends. Were it unloaded before the leak check, this would be
// reported, and nobody could tell where it came from.
#ifdef __SANITIZE_ADDRESS__
extern "C" int dlclose(void*) { return 0; }
#endif
