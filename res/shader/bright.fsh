// A sprite darker or lighter: bValue -1 is black, 0 as it is, 1 white.
uniform float bValue;

void main() {
    vec4 pixel = texture2D(picture, spot) * color;
    vec3 dark = pixel.rgb * (1.0 + min(bValue, 0.0));
    gl_FragColor = vec4(mix(dark, vec3(pixel.a), max(bValue, 0.0)), pixel.a);
}
