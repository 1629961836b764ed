// What all programs for particles share. Their numbers come from Kind::constants().
uniform mat4 projection, modelView;
uniform vec4 vc[8];

#define time vc[0].x
#define life vc[0].yz       // shortest and longest, in milliseconds
#define scattered vc[0].w   // 1: each begins at another time
#define speed vc[1].xy      // slowest and fastest, in pixels a second
#define fall vc[1].z        // how much faster it falls with each second
#define stretched vc[1].w   // 1: it points to where it flies
#define size vc[2].xy       // at the beginning and at the end of its life
#define turns vc[2].zw      // a second, and at the beginning
#define sheet vc[3].xy      // pictures beside and below each other in the texture
#define pictures vc[3].z
#define loops vc[3].w       // lives; 0: it never ends
#define born vc[4]          // colours
#define gone vc[5]
#define fades vc[6].xy      // parts of its life in which it comes and goes
#define area vc[7].xyz      // it begins somewhere in here

in vec3 xyz;
in vec2 uv;
in vec4 random;
in vec3 velocityShape;
in vec3 posAdder;
out vec2 place;
out vec4 tint;

// The part of its life that has passed; negative when there is nothing to see.
float age() {
    float lives = time / mix(life.x, life.y, random.x) - scattered * random.y;
    return lives < 0.0 || (loops > 0.0 && lives >= loops) ? -1.0 : fract(lives);
}

// How far it has flown in its life.
vec2 flown(float seconds) {
    return velocityShape.xy * mix(speed.x, speed.y, random.z) * seconds - vec2(0.0, fall * seconds * seconds / 2.0);
}

// Its corner beside its middle.
vec2 cornerOf(float age, float seconds) {
    float angle = (turns.x * seconds + turns.y * random.w) * 6.2831853;
    vec2 up = vec2(-sin(angle), cos(angle));
    if (stretched > 0.0)
        up = normalize(velocityShape.xy * mix(speed.x, speed.y, random.z) - vec2(0.0, fall * seconds));
    vec2 corner = xyz.xy * mix(size.x, size.y, age);
    return corner.x * vec2(up.y, -up.x) + corner.y * up;
}

void show(vec4 at, float age) {
    float picture = floor(age * pictures);
    place = (uv + vec2(mod(picture, sheet.x), floor(picture / sheet.x))) / sheet;
    tint = mix(born, gone, age);
    tint.a *= smoothstep(0.0, fades.x + 0.001, age) * (1.0 - smoothstep(0.999 - fades.y, 1.0, age));
    gl_Position = age < 0.0 ? vec4(0.0) : toScreen(projection * at);
}
